/*
 * Flies aircraft through whole situations and checks where they are, where they point and what
 * they report in the offsets. Time goes on by calls of Pass, not by a real clock. Inputs come in
 * two ways: server.Put lays down words for the aircraft to read as it flies, while Write and Send
 * bring a client's chain, whose entries go to Obey during the exchange. Connect has to come before
 * either of those two. For the long flight Commands closes the loop: it reads the aircraft's state
 * and writes fresh targets before each short Pass.
 */
#include "simulator/aircraft.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "cdu/ipc_client.h"
#include "simulator/atmosphere.h"

namespace simulator {
namespace {

constexpr double kRadians = std::numbers::pi / 180;

struct Fix {
  double latitude, longitude;
};

// Nautical miles north and east to a fix, along the great circle.
struct Way {
  Way(const Aircraft& aircraft, const Fix& fix) {
    const double from = aircraft.Latitude() * kRadians, to = fix.latitude * kRadians;
    const double east = (fix.longitude - aircraft.Longitude()) * kRadians;
    // A degree of arc is 60 miles. Rounding can lift the cosine just above 1 when the aircraft is
    // over the fix, and acos would then give NaN, hence the min.
    distance = 60 / kRadians *
               std::acos(std::min(1.0, std::sin(from) * std::sin(to) + std::cos(from) * std::cos(to) * std::cos(east)));
    course = std::atan2(std::sin(east) * std::cos(to),
                        std::cos(from) * std::sin(to) - std::sin(from) * std::cos(to) * std::cos(east)) /
             kRadians;
    // Courses run from just above 0 up to 360, so due north comes out as 360 and a negative one
    // such as -90 as 270.
    if (course <= 0) course += 360;
  }
  double distance, course;
};

struct AircraftTest : testing::Test {
  // What a client's chain writes reaches the aircraft entry by entry.
  void Connect(Aircraft& aircraft) {
    // The callback keeps a reference, so the aircraft has to live as long as exchanges are made.
    server.onRequest = [&](const Request& request) { aircraft.Obey(request); };
    ASSERT_TRUE(client.Open(1, 4096, 100));
    // A chain is open from here on, and Send opens the next one, so a test can call Write at any
    // time after Connect.
    client.Begin();
  }
  template <typename T>
  void Write(uint32_t offset, T value) {
    // The type decides how many bytes go out, which is why callers name it where a plain literal
    // would be an int.
    client.Write(offset, sizeof value, &value);
  }
  void Send() {
    EXPECT_TRUE(client.Process());
    client.Begin();
  }

  TestServer server;
  cdu::IpcClient client;
};

// The command words as the unit would write them: climb to 33000 ft, descend on a path of 2.7 degrees to 6000 ft at the
// last but one fix, then to the runway.
class Commands {
 public:
  explicit Commands(OffsetServer& offsets) : offsets(offsets) {}

  void Write(const Aircraft& aircraft, double toGo, double toArrival, double course) {
    // The factor is the sine of the angle: 286 ft for each mile here, 318 ft below for 3 degrees.
    constexpr double kPath = 6076 * 0.0471064507;  // ft in a mile, down 2.7 degrees
    constexpr double kFinal = 6076 * 0.0523359562;
    // Once set it stays set, or the aircraft would climb again as soon as it sank below 32000 ft.
    // Losing 27000 ft at 286 ft a mile takes 94.3 miles, so 96.3 starts the descent two miles
    // early.
    descending = descending || (aircraft.Altitude() > 32'000 && toArrival < 96.3);
    if (!descending) {
      Put(ClimbSpeed(aircraft.Altitude()), 33'000, 8000, course);
      return;
    }
    double path = 500 + toGo * kFinal;
    // The lower path counts before the last but one fix. Behind it only the final one is left,
    // which at 38 miles lies far above 6000 ft.
    if (toArrival > 0) path = std::min(path, 6000 + toArrival * kPath);
    const double groundSpeed = TasOf(MachOf(aircraft.Ias(), aircraft.Altitude()), aircraft.Altitude());
    // A knot is 101.27 ft/min, so 400 knots need about -1910 ft/min. The second term corrects by 2
    // ft/min for each foot off the path: 100 ft too high adds -200. The clamp forbids climbing, so
    // an aircraft below the final path stays level until the path comes down to it. True airspeed
    // serves as ground speed because this flight has no wind.
    const double vertSpeed = -groundSpeed * 101.27 * std::tan(2.7 * kRadians) + 2 * (path - aircraft.Altitude());
    Put(DescentSpeed(aircraft.Altitude(), toGo), toArrival > 0 ? 6000 : 500, std::clamp(vertSpeed, -4000.0, 0.0),
        course);
  }

 private:
  // One word carries either kind of speed: 780 is Mach 0.78, 290 is knots. The change comes near
  // 30900 ft, where both are equally fast.
  static double Fast(double altitude) { return IasOf(0.78, altitude) < 290 ? 780 : 290; }
  static double ClimbSpeed(double altitude) { return altitude < 1800 ? 150 : altitude < 10'000 ? 250 : Fast(altitude); }
  static double DescentSpeed(double altitude, double toGo) {
    // 500 ft is the elevation of the runway at the end of the plan.
    const double height = altitude - 500;
    if (toGo < 40 && height < 8000) return height < 1500 ? 135 : height < 2500 ? 150 : height < 5000 ? 200 : 220;
    return altitude < 11'000 ? 250 : Fast(altitude);
  }
  void Put(double speed, double altitude, double vertSpeed, double course) {
    offsets.Put(0x0520, static_cast<int16_t>(speed));
    // Tens of feet, as 33000 would not fit into 16 signed bits.
    offsets.Put(0x0522, static_cast<int16_t>(altitude / 10));
    offsets.Put(0x0524, static_cast<int16_t>(std::round(vertSpeed / 100) * 100));
    // Tenths of a degree, so 90.04 degrees become 900.
    offsets.Put(0x0528, static_cast<uint16_t>(std::lround(course * 10)));
  }

  OffsetServer& offsets;
  bool descending = false;
};

TEST_F(AircraftTest, FliesAPlanFromOneAirportToAnother) {
  const std::vector<Fix> plan = {{50, 9}, {50.3, 11}, {50.3, 13}, {50, 15}, {50, 16}};
  const std::vector<double> expected = {493, 1141, 1750, 2545};  // seconds after the order to take off
  Aircraft aircraft(server, {.airports = {{50, 8, 300}, {50, 16, 500}}});
  Commands commands(server);
  std::vector<double> passed;
  double time = 0, arrivalAltitude = 0;

  server.Put<uint16_t>(0x088C, 16383);
  while (time < 4000 && !(passed.size() >= 4 && aircraft.Ias() == 0)) {
    const Way way(aircraft, plan[passed.size()]);
    // The last fix is never counted as passed, which keeps the index into the plan within its five
    // entries. No time goes by here; the loop aims at the next fix at once.
    if (passed.size() < 4 && way.distance < 0.5) {
      passed.push_back(time);
      arrivalAltitude = aircraft.Altitude();
      continue;
    }
    double toGo = way.distance;
    for (size_t i = passed.size() + 1; i < plan.size(); ++i) {
      // Flat geometry is enough for the legs ahead, with one middle latitude for all of them.
      const double east = (plan[i].longitude - plan[i - 1].longitude) * std::cos(50.15 * kRadians);
      toGo += 60 * std::hypot(east, plan[i].latitude - plan[i - 1].latitude);
    }
    // 38.57 miles is the length of the last leg, so the difference is what remains to the last but
    // one fix.
    commands.Write(aircraft, toGo, passed.size() < 4 ? toGo - 38.57 : 0, way.course);
    aircraft.Pass(0.1);
    time += 0.1;
  }

  ASSERT_EQ(passed.size(), 4U);
  for (size_t i = 0; i < expected.size(); ++i) EXPECT_NEAR(passed[i], expected[i], 30) << "fix " << i + 1;
  // The fix counts half a mile early, where the path is still about 110 ft above 6000.
  EXPECT_NEAR(arrivalAltitude, 6100, 150);
  EXPECT_TRUE(aircraft.OnGround());
  EXPECT_EQ(aircraft.Altitude(), 500);
  EXPECT_NEAR(time, 3250, 60);
  EXPECT_LT(Way(aircraft, plan.back()).distance, 1.5);
  EXPECT_LT(server.Get<double>(0x30C0), 110'000 + 33'500 - 3000);
}

TEST_F(AircraftTest, ObeysTheSimulatorsOwnAutopilot) {
  Aircraft aircraft(server, {.variation = -2, .familyAutopilot = false});
  server.Put<uint16_t>(0x088C, 16383);
  // Metres in 65536ths.
  server.Put<uint32_t>(0x07D4, 3048 * 65536);  // 10000 ft
  server.Put<uint16_t>(0x07E2, 220);
  aircraft.Pass(400);
  EXPECT_NEAR(aircraft.Altitude(), 10'000, 2);
  EXPECT_NEAR(aircraft.Ias(), 220, 0.1);
  EXPECT_EQ(aircraft.Heading(), 90);

  // A full circle is 65536, so 16384 is 90 degrees and 364 two more. With a variation of -2 this
  // is 90 degrees true, the heading it already has.
  server.Put<uint32_t>(0x07CC, 16384 + 364);  // 92 degrees magnetic
  aircraft.Pass(10);
  EXPECT_EQ(aircraft.Heading(), 90);
  server.Put<uint32_t>(0x07BC, 1);
  server.Put<uint32_t>(0x07C8, 1);
  server.Put<uint32_t>(0x07CC, 300 * 65536 / 360);
  server.Put<int16_t>(0x07F2, -500);
  server.Put<uint32_t>(0x07D4, 2438 * 65536);  // 8000 ft
  aircraft.Pass(60);
  // From 90 to 298 degrees true it is 152 degrees to the left and 208 to the right.
  EXPECT_NEAR(aircraft.Heading(), 330, 3);  // the shorter way is to the left
  // One minute at 500 ft/min, with the selected 8000 ft still far below.
  EXPECT_NEAR(aircraft.Altitude(), 9500, 20);
  aircraft.Pass(120);
  EXPECT_NEAR(aircraft.Heading(), 298, 0.1);
}

TEST_F(AircraftTest, FliesInTheWindThatItReports) {
  Aircraft aircraft(server, {.heading = 0, .wind = {270, 100}, .familyAutopilot = false});
  EXPECT_EQ(server.Get<uint16_t>(0x0E90), 25);
  // 0xC000 is three quarters of a circle, 270 degrees.
  EXPECT_EQ(server.Get<uint16_t>(0x0E92), 0xC000);
  server.Put<uint16_t>(0x088C, 16383);
  server.Put<uint32_t>(0x07D4, 9144 * 65536);  // 30000 ft
  aircraft.Pass(30);
  EXPECT_EQ(aircraft.Longitude(), 8);  // it still rolls
  aircraft.Pass(1800);
  EXPECT_EQ(server.Get<uint16_t>(0x0E90), 100);
  const double tas = server.Get<uint32_t>(0x02B8) / 128.0, latitude = aircraft.Latitude(),
               longitude = aircraft.Longitude();
  // The offset holds metres per second in 65536ths. The wind blows straight across the northern
  // heading, so the two speeds add up as the sides of a right angle.
  EXPECT_NEAR(server.Get<uint32_t>(0x02B4) / 65536.0 / 1852 * 3600, std::hypot(tas, 100), 0.1);
  aircraft.Pass(360);
  // In 360 seconds, a tenth of an hour, it flies a tenth of its airspeed north and drifts 10 miles
  // east.
  EXPECT_NEAR((aircraft.Latitude() - latitude) * 60, tas / 10, 0.1);
  EXPECT_NEAR((aircraft.Longitude() - longitude) * 60 * std::cos(aircraft.Latitude() * kRadians), 10, 0.1);
}

TEST_F(AircraftTest, LandsWithItsNoseAlongTheRunway) {
  Aircraft aircraft(server, {.heading = 90, .wind = {0, 100}});
  Connect(aircraft);
  // The upper 32 bits hold whole metres.
  const int64_t altitude = 60LL << 32;  // m
  Write(0x0570, altitude);
  Write<uint32_t>(0x02BC, 140 * 128);
  Send();
  const double latitude = aircraft.Latitude();
  aircraft.Pass(1);
  // Both arguments are degrees of arc covered in one second, southward drift against 140 knots
  // eastward. A drift of 25 knots, for example, would give 10.1 degrees.
  const double drift = std::atan2(latitude - aircraft.Latitude(), 140 / 3600.0 / 60) / kRadians;
  aircraft.Pass(60);
  EXPECT_TRUE(aircraft.OnGround());
  EXPECT_NEAR(aircraft.Heading(), 90 + drift, 1);
}

TEST_F(AircraftTest, IsHigherThanItsAltimeterReadsInWarmAir) {
  Aircraft aircraft(server, {.elevation = 1000, .air = 20, .familyAutopilot = false});
  const auto altitude = [&] { return server.Get<int64_t>(0x0570) / 4294967296.0 * 3.281; };
  EXPECT_NEAR(altitude(), 1000, 0.1);
  server.Put<uint16_t>(0x088C, 16383);
  server.Put<uint32_t>(0x07D4, 3352.8 * 65536);  // 11000 ft
  aircraft.Pass(600);
  EXPECT_NEAR(server.Get<int32_t>(0x3324), 11'000, 2);
  // The ground stays at 1000 ft; only the 10000 ft above it stretch, by 8 percent.
  EXPECT_NEAR(altitude(), 11'800, 2);
}

TEST_F(AircraftTest, StaysOnTheGlobeBeyondThePole) {
  Aircraft aircraft(server, {.latitude = 89.9, .longitude = 10, .heading = 0, .familyAutopilot = false});
  server.Put<uint16_t>(0x088C, 16383);
  server.Put<uint32_t>(0x07D4, 3048 * 65536);  // 10000 ft
  aircraft.Pass(400);
  // The pole is 6 miles ahead. Behind it the same straight flight leads south on the opposite
  // meridian, 10 - 180 = -170.
  EXPECT_LT(aircraft.Latitude(), 89.9);
  EXPECT_NEAR(aircraft.Longitude(), -170, 0.1);
  EXPECT_EQ(aircraft.Heading(), 180);
}

TEST_F(AircraftTest, IsPutElsewhereByOneExchange) {
  Aircraft aircraft(server, {});
  Connect(aircraft);
  const struct {
    int64_t latitude, longitude, altitude;
    uint32_t pitch, bank, heading;
  } position = {5000875LL << 32, -(1LL << 62), 3000LL << 32, 0, 0, 0x40000000};
  // The later entries rely on the order of the chain: 0x05DC is set before the position and
  // cleared after it.
  Write<uint32_t>(0x05DC, 1);
  // The members fill 3 * 8 + 3 * 4 = 36 bytes; sizeof could count padding at the end as well.
  client.Write(0x0560, 36, &position);
  Write<uint32_t>(0x0262, 1);
  Write<uint32_t>(0x05DC, 0);
  Write<uint32_t>(0x02BC, 250 * 128);
  Send();

  aircraft.Pass(10);
  EXPECT_NEAR(aircraft.Latitude(), 45, 1e-9);
  EXPECT_NEAR(aircraft.Longitude(), -90, 1e-9);
  EXPECT_NEAR(aircraft.Altitude(), 9843, 0.1);
  EXPECT_EQ(aircraft.Heading(), 90);
  EXPECT_EQ(aircraft.Ias(), 250);
  EXPECT_FALSE(aircraft.OnGround());
  EXPECT_EQ(server.Get<uint16_t>(0x0264), 1);

  // While this word was 1, ten seconds left the position as written. Cleared, it lets the aircraft
  // move east.
  server.Put<uint16_t>(0x0262, 0);
  aircraft.Pass(10);
  EXPECT_GT(aircraft.Longitude(), -90);
}

// Runway 09 at 50N 8E. The unit asks for another way all the time.
TEST_F(AircraftTest, IsTakenInHandToTheLocalizerAndGivenBackByADirectTo) {
  constexpr double kElevation = 300;
  constexpr uint32_t kPanel = 0x04F0, kUnitsHeading = 0x0528;
  Aircraft aircraft(server, {.latitude = 50, .longitude = 7.5, .elevation = kElevation});
  Connect(aircraft);
  server.Put<int16_t>(0x0520, 250);
  server.Put<int16_t>(0x0522, 1000);
  server.Put<int16_t>(0x0524, 8000);
  server.Put<uint16_t>(kUnitsHeading, 2700);
  server.Put<uint16_t>(0x088C, 16383);

  aircraft.SelectHeading(30);
  aircraft.SelectAltitude(2500, 1500);
  aircraft.SelectSpeed(170);
  aircraft.Pass(180);
  EXPECT_EQ(server.Get<uint16_t>(kPanel), 0);
  EXPECT_NEAR(aircraft.Heading(), 30, 0.1);
  EXPECT_NEAR(aircraft.Altitude(), 2500, 20);
  EXPECT_NEAR(aircraft.Ias(), 170, 1);

  // The first leg has led it north of the centre line, and this heading brings it back at 40
  // degrees to the runway's course.
  aircraft.SelectHeading(130);
  aircraft.ArmApproach({50, 8, kElevation, 90});
  aircraft.Pass(400);
  EXPECT_TRUE(aircraft.OnGround());
  EXPECT_NEAR(aircraft.Latitude(), 50, 0.001);
  EXPECT_NEAR(aircraft.Longitude(), 8.03, 0.02) << "rolled out";

  Write<uint16_t>(0x04F2, 27);
  Send();
  server.Put<uint16_t>(0x088C, 16383);
  aircraft.Pass(180);
  EXPECT_EQ(server.Get<uint16_t>(kPanel), 0x2040);
  EXPECT_NEAR(aircraft.Heading(), 270, 0.1);
  // Above the selected 2500 ft, so the unit's 10000 ft count again.
  EXPECT_GT(aircraft.Altitude(), 5000);
  EXPECT_NEAR(aircraft.Ias(), 250, 1);
}

TEST_F(AircraftTest, LeversFollowTheirWords) {
  Aircraft aircraft(server, {});
  Connect(aircraft);
  aircraft.Pass(10);
  EXPECT_EQ(server.Get<uint32_t>(0x0BE0), 8192U);
  EXPECT_EQ(server.Get<uint32_t>(0x0BF0), 16383U);
  Write<uint32_t>(0x0BDC, 16383);
  Write<uint32_t>(0x0BE8, 0);
  Write<uint16_t>(0x04F2, 26);
  Send();
  aircraft.Pass(1);
  // A fifth of the whole travel in one second. The 5.1 seconds of both passes are thus just enough
  // for the full way.
  EXPECT_NEAR(server.Get<uint32_t>(0x0BE0), 8192 + 3276, 2);
  aircraft.Pass(4.1);
  EXPECT_EQ(server.Get<uint32_t>(0x0BE0), 16383U);
  EXPECT_EQ(server.Get<uint32_t>(0x0BF0), 0U);
  EXPECT_EQ(server.Get<uint16_t>(0x04F0), 0x2000);
}

TEST(Atmosphere, SpeedsAgreeBothWays) {
  EXPECT_NEAR(TasOf(MachOf(250, 10'000), 10'000), 288.702, 0.001);
  EXPECT_NEAR(TasOf(MachOf(290, 36'090), 36'090), 497.035, 0.001);
  EXPECT_NEAR(IasOf(MachOf(290, 35'000), 35'000), 290, 1e-6);
}

}  // namespace
}  // namespace simulator
