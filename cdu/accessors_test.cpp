/*
 * Runs the exports against a test server and checks what they hand out for given bytes at given
 * offsets. Set places a value on the server, a call to an accessor requests its group and returns
 * what an earlier poll fetched, Poll makes the exchange, and a further call shows the new value;
 * hence the many calls in pairs around a Poll. Exports and polls share cdu::state, where some
 * tests set ReadMask or LayerHeight themselves. Server contents and fetched values carry over from
 * step to step within a test, so its steps cannot be reordered freely.
 */
#include "cdu/test_link.h"

USES(ExtThrottle)
USES(Vor0)
USES(callActiveSky)
USES(fsAccel)
USES(fsAdf2)
USES(fsAutoPilotRead)
USES(fsCheck)
USES(fsControls)
USES(fsControlsIn)
USES(fsCopilotAlt)
USES(fsEngines)
USES(fsEnginesFlags)
USES(fsFuelEx)
USES(fsGAStuff)
USES(fsGPSData)
USES(fsGround)
USES(fsHydraulics)
USES(fsILS)
USES(fsNavs)
USES(fsOils)
USES(fsOverrides)
USES(fsProgSet)
USES(fsRates)
USES(fsReadTime)
USES(fsRealThrottles)
USES(fsRemoteCDU)
USES(fsStarterFlags)
USES(fsWX)
USES(fsWXCheck)
USES(fsWXLayer)
USES(fsWeights)
USES(fsWind)
USES(getTCAS)
USES(getTCASLabel)
USES(qxAutopilot)
USES(qxFDValues)
USES(qxGetFix)
USES(qxSetFix)
USES(qxVersions)
USES(xpAI)
USES(fsExtendXP)

namespace cdu {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;

struct AccessorTest : LinkTest {
  // Asks, lets a poll fetch, and takes the values.
  template <size_t count>
  std::array<double, count> Fresh(Export name) {
    // The values of this call are dropped; it is made for its request.
    Doubles<count>(name);
    Poll();
    // Taking the values also asks again, so the group may be fetched by the next poll too, even if
    // that poll is meant for another export.
    return Doubles<count>(name);
  }
};

TEST_F(AccessorTest, ValuesAreThoseOfTheLastPoll) {
  Set<uint32_t>(0x3324, 1234);
  EXPECT_THAT(Doubles<2>(fsGround), Each(0));
  Poll();
  EXPECT_THAT(Doubles<2>(fsGround), ElementsAre(0, 1234));
  // Initializing with 0 ends the link. The cached fsGround still answers with the old values, and
  // -12345 is what Doubles leaves in variables that nobody fills.
  Call(fsInitialize, 0.0);
  EXPECT_THAT(Doubles<2>(fsGround), ElementsAre(0, 1234));
  EXPECT_THAT(Doubles<3>(fsRates), Each(-12345));  // needs the link and leaves its outputs alone
}

// 0xC001 is 49153 unsigned and 49153 - 65536 = -16383 signed; the two exports read it differently.
// In the same way -5 comes back from fsControlsIn as 65531.
TEST_F(AccessorTest, OneWordMayHaveAnImageForEachGroup) {
  Set<uint16_t>(0x0BC0, 0xC001);
  Set<int16_t>(0x0BD0, -5);
  Set<uint16_t>(0x0BCA, 44);
  const auto controls = Fresh<12>(fsControls);
  EXPECT_EQ(controls[5], -16383);
  EXPECT_EQ(controls[1], -5);
  EXPECT_EQ(controls[7], 44);
  const auto stale = Doubles<12>(fsControlsIn);
  EXPECT_EQ(stale[1], 0);  // its own image has not been read yet
  EXPECT_EQ(stale[5], 49153);
  Set<uint16_t>(0x0BC8, 1);
  EXPECT_EQ(Fresh<12>(fsControlsIn)[1], 65531);
  // While 0x0BC8 is 0, this output shows the 44 of 0x0BCA; once it is set, it goes first.
  EXPECT_EQ(Doubles<12>(fsControls)[7], 1);
}

TEST_F(AccessorTest, ProgramSettings) {
  struct {
    uint16_t word05DC, word0264;
    uint8_t byte3541;
    // Against the first row, clearing byte3541 alone gives 32, and a word05DC of 0 alone gives 10,
    // two flags at once: 2 + 8.
    double bits;
  } const cases[] = {{30, 1, 1, 0}, {30, 1, 0, 32}, {1, 0, 0, 1}, {0, 1, 1, 10}};
  // 100 m/s in units of 1/65536, which is 194.4 knots.
  Set<uint32_t>(0x02B4, 100 * 65536);
  for (const auto& [word05DC, word0264, byte3541, bits] : cases) {
    Set(0x05DC, word05DC);
    Set(0x0264, word0264);
    Set(0x3541, byte3541);
    double modeBits = 0, groundSpeed = 0;
    Call(fsProgSet, 4.9, modeBits, groundSpeed);
    Poll();
    EXPECT_EQ(Call(fsProgSet, 4.9, modeBits, groundSpeed), 0);
    EXPECT_EQ(modeBits, bits);
    EXPECT_NEAR(groundSpeed, 194.4, 0.01);
  }
  // The request 4.9 is cut to 4, not rounded to 5. Below, -1 selects all sixteen bits.
  EXPECT_EQ(state.ReadMask, 4);
  double out1 = 0, out2 = 0;
  Call(fsProgSet, -1.0, out1, out2);
  EXPECT_EQ(state.ReadMask, 0xFFFF);
}

TEST_F(AccessorTest, AircraftState) {
  Set<uint8_t>(0x036C, 1);
  Set<uint8_t>(0x036D, 1);
  Set(0x30C0, 130'000.5);
  // The low byte is a fraction in 1/256 and is dropped, even at 255. The flags of the two bytes
  // above add up to 1 + 2 = 3.
  Set<uint32_t>(0x3BFC, 110'000 * 256 + 255);
  EXPECT_THAT(Fresh<4>(fsWeights), ElementsAre(130'000.5, 110'000, 130'000.5, 3));

  Set<uint8_t>(0x023B, 14);
  Set<uint8_t>(0x023C, 5);
  Poll();
  int32_t time = 0;
  Call(fsReadTime, time);
  EXPECT_EQ(time, 14 + 256 * 5);

  Set<uint16_t>(0x0EC6, 16208);
  Set<uint16_t>(0x552E, 16192);
  Set<uint32_t>(0x0574, 1000);
  // The second setting is 16 units below the first, which takes 29.52 ft off the 3281 ft that 1000
  // m are.
  EXPECT_NEAR(Fresh<3>(fsCopilotAlt)[0], 3281 - 29.52, 0.01);

  Set<uint16_t>(0x3308, 1);
  Poll();
  // The sevens show that fsAccel leaves its outputs alone when it returns 1.
  double outputs[4] = {7, 7, 7, 7};
  EXPECT_EQ(Call(fsAccel, outputs[0], outputs[1], outputs[2], outputs[3]), 1);
  EXPECT_THAT(outputs, Each(7));
}

TEST_F(AccessorTest, GpsDataComeWhenAskedForOrWhenTheSimulatorHasThem) {
  const auto reads = [&](double request) {
    double o1, o2, o3, o5, o6, o7;
    Call(fsGPSData, o1, o2, o3, request, o5, o6, o7);
    // Empties the log, so that the count covers the next poll alone.
    server.TakeLog();
    Poll();
    const auto log = server.TakeLog();
    return std::count(log.begin(), log.end(), "R 0x6004:4");
  };
  EXPECT_EQ(reads(0), 0);
  EXPECT_EQ(reads(1), 1);
  Set<uint32_t>(0x132C, 1);
  // The flag must have been fetched by one poll before it can make the following one read the GPS
  // data.
  Poll();
  EXPECT_EQ(reads(0), 1);
}

TEST_F(AccessorTest, FuelAndTemperature) {
  Set<uint16_t>(0x0AF4, 256);
  // 8388608 is 2^23, a full tank, and 256 / 256 is a weight of 1 per unit, so a capacity of 100
  // gives 100.
  Set<uint32_t>(0x0B7C, 8388608);
  Set<uint32_t>(0x0B80, 100);
  Set<uint32_t>(0x1244, 8388608);
  Set<uint32_t>(0x1248, 100'000);
  Set<uint16_t>(0x11D0, 0xFF00);
  const auto engines = Fresh<13>(fsEngines);
  EXPECT_NEAR(engines[4], 100, 0.01);
  EXPECT_NEAR(engines[5], 100, 0.01);
  EXPECT_EQ(engines[12], -1);
  EXPECT_NEAR(Fresh<6>(fsFuelEx)[4], 100'000, 10);
  // 0xFF00 is -256, and -256 / 256 = -1, but 0x8000 itself still counts as positive: 32768 / 256 =
  // 128. The oil words have the same limit, with 0x8001 as the first negative one.
  Set<uint16_t>(0x11D0, 0x8000);
  EXPECT_EQ(Fresh<13>(fsEngines)[12], 128);
}

TEST_F(AccessorTest, OilWordsCanBeOverridden) {
  state.ReadMask = 1;
  Set<uint16_t>(0x08B8, 0x8000);
  EXPECT_EQ(Fresh<8>(fsOils)[0], 32768);
  Set<uint16_t>(0x08B8, 0x8001);
  EXPECT_EQ(Fresh<8>(fsOils)[0], -32767);

  Set<uint16_t>(0x5854, 0x9000);
  Doubles<11>(fsOverrides);
  Poll();
  EXPECT_EQ(Doubles<8>(fsOils)[0], -28672);
  Set<uint16_t>(0x5854, 0);
  state.ReadMask = 0;
  // The override is cleared on the server, but this poll does not fetch it, so the cached 0x9000,
  // which is -28672, still hides the oil word.
  EXPECT_EQ(Fresh<8>(fsOils)[0], -28672);
}

TEST_F(AccessorTest, EngineFlags) {
  // With nothing set, four flags stand: 256 + 512 + 1024 + 2048.
  EXPECT_EQ(Fresh<3>(fsEnginesFlags)[0], 3840);
  Set<uint16_t>(0x0928, 7);
  Set<uint16_t>(0x0892, 1);
  Set<uint16_t>(0x0A5A, 2);
  int16_t running = 0, word2 = 0, word3 = 0;
  Call(fsStarterFlags, running, word2, word3);
  Poll();
  Call(fsStarterFlags, running, word2, word3);
  EXPECT_EQ(running, 2);
  EXPECT_EQ(word2, 1);
  Set<uint8_t>(0x0888, 4);
  double o1, o2, o3, o4;
  Call(fsRealThrottles, o1, o2, o3, o4);
  Poll();
  EXPECT_EQ(Call(fsRealThrottles, o1, o2, o3, o4), 4);
}

TEST_F(AccessorTest, HydraulicWordsOfTheFamilyComeFirst) {
  state.ReadMask = 1;
  Set<uint16_t>(0x08D8, 11);
  EXPECT_EQ(Fresh<8>(fsHydraulics)[0], 11);
  Set<uint16_t>(0x55E6, 4);
  const auto outputs = Fresh<8>(fsHydraulics);
  // One nonzero word of the family switches the whole set over: the first output falls to 0
  // although 0x08D8 still holds 11.
  EXPECT_EQ(outputs[0], 0);
  EXPECT_EQ(outputs[3], 4);
}

TEST_F(AccessorTest, Radios) {
  struct {
    uint16_t main, extension;
    double frequency;
  } const cases[] = {{0x0234, 0x0105, 0x12345}, {0x0999, 0x0009, 0x9999}, {0x0999, 0x0109, 104857}};
  for (const auto& [main, extension, frequency] : cases) {
    Set(0x02D4, main);
    Set(0x02D6, extension);
    EXPECT_EQ(Fresh<2>(fsAdf2)[0], frequency);
    EXPECT_EQ(Doubles<2>(fsAdf2)[0], frequency);
  }

  Set<uint16_t>(0x3300, 2 | 64);
  Set<uint16_t>(0x0C4E, 271);
  Set<uint16_t>(0x0BAC, 1);
  Set<uint16_t>(0x0BB0, 1);
  // 16211 / 16 = 1013.2 hPa, or 29.92 inches of mercury.
  Set<uint16_t>(0x0330, 16211);
  std::array<double, 18> o;
  // Four of the 18 outputs are 32-bit integers and need variables of that width.
  std::array<int32_t, 4> whole;
  const auto navs = [&] {
    return Call(fsNavs, o[0], o[1], whole[0], whole[1], o[4], o[5], o[6], o[7], o[8], o[9], whole[2], whole[3], o[12],
                o[13], o[14], o[15], o[16], o[17]);
  };
  navs();
  Poll();
  EXPECT_EQ(navs(), 0);
  EXPECT_EQ(o[0], 129);
  EXPECT_EQ(o[8], 0);
  EXPECT_EQ(whole[1], 271);
  EXPECT_EQ(o[16], 3);
  EXPECT_NEAR(o[17], 29.92, 0.01);
}

TEST_F(AccessorTest, LandingSystem) {
  // A latitude of 90 degrees is 10001750 units, and a longitude has 2^32 units to the circle, so
  // 0x40000000 is a quarter of it. 0xFDDE is -546; -546 * 360 / 65536 = -3.0, and the sign is
  // turned.
  Set<int32_t>(0x085C, -10001750);
  Set<int32_t>(0x0864, 0x40000000);
  Set<uint16_t>(0x0872, 0xFDDE);
  const auto ils = Fresh<5>(fsILS);
  EXPECT_NEAR(ils[0], -90, 1e-4);
  EXPECT_NEAR(ils[1], 90, 1e-4);
  EXPECT_EQ(ils[3], 180);
  EXPECT_NEAR(ils[4], 3.0, 0.01);
}

TEST_F(AccessorTest, Autopilot) {
  Set<uint32_t>(0x07C8, 1);
  Set<uint16_t>(0x0366, 1);
  Set<uint32_t>(0x07CC, 16384);
  Set<uint32_t>(0x07D4, 199754086);
  Set<uint16_t>(0x07F2, 32001);
  const auto autopilot = Fresh<8>(fsAutoPilotRead);
  EXPECT_EQ(autopilot[1], 65);
  // The scale has about 65520 units to the circle, not 65536: 16384 * 360 / 65520 = 90.022.
  EXPECT_NEAR(autopilot[2], 90.022, 0.001);
  EXPECT_EQ(autopilot[3], 9999);
  EXPECT_EQ(autopilot[4], -33535);
  // Here the sign changes above 32000, not at 32768: 32001 became 32001 - 65536 = -33535.
  Set<uint16_t>(0x07F2, 32000);
  EXPECT_EQ(Fresh<8>(fsAutoPilotRead)[4], 32000);
}

TEST_F(AccessorTest, WeatherLayersAroundTheAircraft) {
  Set<uint16_t>(0x0E90, 65530);
  // Values just below the top are turned over, 65535 - 65530 = 5, while 60000 passes as it is.
  EXPECT_EQ(Fresh<2>(fsWind)[1], 5);
  Set<uint16_t>(0x0E90, 60000);
  EXPECT_EQ(Fresh<2>(fsWind)[1], 60000);

  double direction = 1, speed = 1, word = 1;
  int32_t layer = 77;
  Call(fsWXLayer, direction, speed, word, layer);
  EXPECT_EQ(direction, 0);
  EXPECT_EQ(layer, 77);  // no layer, no number

  Set<uint16_t>(0x0EE2, 100);
  Set<uint16_t>(0x0ED6, 200);
  Set<uint16_t>(0x0ECA, 300);
  Set<uint16_t>(0x0ECE, 31);
  Set<uint16_t>(0x0ED0, 32);
  Poll();
  state.LayerHeight = 200;
  Call(fsWXLayer, direction, speed, word, layer);
  // A height equal to a layer's upper limit belongs to the next one: 200 falls in the layer that
  // ends at 300.
  EXPECT_EQ(layer, 3);
  EXPECT_EQ(direction, 32);
  EXPECT_EQ(speed, 31);

  double ceiling = 0;
  // The loop does not change index; the export moves it on itself. It starts with 0, gives the
  // three limits and then stays at the last.
  for (int32_t index = 0; const double expected : {0, 100, 200, 300, 300}) {
    EXPECT_EQ(Call(fsWXCheck, direction, speed, ceiling, index), 0);
    EXPECT_EQ(ceiling, expected);
    EXPECT_LE(index, 4);
  }
}

TEST_F(AccessorTest, TrafficComesOneExchangeLate) {
  Set<int32_t>(0xF080 + 40, 1001);
  Set(0xF080 + 44, 50.5F);
  Set<int16_t>(0xF080 + 60, -300);
  for (int i = 0; i < 18; ++i) Set<char>(0xF080 + 62 + i, 'A' + i);
  int32_t id = 5, heading, speed, vertSpeed;
  double latitude, longitude, altitude;
  const auto ask = [&] { return Call(getTCAS, 40, id, latitude, longitude, altitude, heading, speed, vertSpeed); };
  EXPECT_EQ(ask(), 0);
  EXPECT_EQ(id, 0);
  Poll();
  ask();
  EXPECT_EQ(id, 1001);
  EXPECT_EQ(latitude, 50.5);
  EXPECT_EQ(vertSpeed, -300);
  // Room for 18 letters and their zero; the final byte keeps the zero it has from here.
  char label[20] = "###################";
  Call(getTCASLabel, label);
  EXPECT_STREQ(label, "ABCDEFGHIJKLMNOPQR");
  EXPECT_EQ(label[19], '\0');
}

TEST_F(AccessorTest, FamilyWords) {
  Set<uint16_t>(0x0AEC, 2);
  Set<uint8_t>(0x0609, 1);
  Set<uint16_t>(0x3308, 7);
  Set<uint16_t>(0x0514, 99);
  Poll();
  // The code is both request and answer: 11 gives 12, the others give 2.
  for (const auto& [in, out] : {std::pair{10, 2}, {11, 12}, {-1, 2}}) {
    int32_t check = 0, code = in, counter = 0;
    Call(fsCheck, check, code, counter);
    EXPECT_EQ(code, out);
    EXPECT_EQ(counter, 99);
  }
  double o1, o2, o3;
  // 100 is added to the 7 of 0x3308.
  EXPECT_EQ(Call(qxVersions, o1, o2, o3), 107);

  Set(0x58B0, 1.5);
  Set(0x58B8, 2.5);
  EXPECT_THAT(Fresh<4>(qxAutopilot), ElementsAre(1.5, 2.5, 1.5, 2.5));
  EXPECT_THAT(Doubles<3>(qxFDValues), Each(0));  // reads the same bytes for itself
  Poll();
  EXPECT_THAT(Doubles<3>(qxFDValues), ElementsAre(1.5, 2.5, 2.5));
}

TEST_F(AccessorTest, RemoteUnitTextsPassUnchanged) {
  // The bytes 0xFF at the high end make this a NaN, which equals nothing, not even itself, so the
  // test compares bytes.
  for (uint32_t i = 0; i < 8; ++i) Set<char>(0x5434 + i, "MENU\xFF\xFF\xFF\xFF"[i]);  // no number as a double
  state.ReadMask = 4;
  Poll();
  const auto outputs = Doubles<8>(fsRemoteCDU);
  EXPECT_EQ(std::memcmp(&outputs[2], "MENU\xFF\xFF\xFF\xFF", 8), 0);
}

TEST_F(AccessorTest, AFixIsThereAsSoonAsItIsSet) {
  Call(qxSetFix, 1.0, 2.0, 3.0);
  EXPECT_THAT(Doubles<3>(qxGetFix), ElementsAre(1, 2, 3));
  Poll();  // reads before it writes
  // The poll's read put the server's old zeros into the cache, and only then did its write send
  // the fix. The next poll reads it back.
  EXPECT_THAT(Doubles<3>(qxGetFix), Each(0));
  Poll();
  EXPECT_THAT(Doubles<3>(qxGetFix), ElementsAre(1, 2, 3));
}

TEST_F(AccessorTest, ExtensionsAreReadOnceTheServerHasThem) {
  Set<int32_t>(0x7088, -8);
  EXPECT_EQ(Fresh<24>(xpAI)[23], 0);
  Set<uint16_t>(0x5BC2, 1);
  // A poll must first fetch the flag at 0x5BC2; until then xpAI keeps giving 0 although -8 is on
  // the server.
  Doubles<3>(fsExtendXP);
  Poll();
  EXPECT_EQ(Fresh<24>(xpAI)[23], -8);
}

TEST_F(AccessorTest, Switches) {
  state.ReadMask = 64;
  std::array<int32_t, 10> whole;
  std::array<double, 9> o;
  const auto stuff = [&] {
    Call(fsGAStuff, whole[0], whole[1], whole[2], whole[3], whole[4], o[0], o[1], o[2], o[3], whole[5], whole[6],
         whole[7], o[4], whole[8], whole[9], whole[1], o[5], o[6], o[7]);
    Poll();
  };
  // One call requests and the second one delivers, since stuff polls after its call.
  stuff();
  stuff();
  EXPECT_EQ(whole[7], 1);
  Set<uint8_t>(0x3125, 3);
  Set<uint8_t>(0x0778, 1);
  stuff();
  stuff();
  EXPECT_EQ(whole[0], 264);
  EXPECT_EQ(whole[7], 3);
  for (const uint32_t offset : {0x0780, 0x0784, 0x0788}) Set<uint8_t>(offset, 1);
  stuff();
  stuff();
  // 1 was there with no switch set, 2 came in the step before, and the three offsets add 4, 8 and
  // 16.
  EXPECT_EQ(whole[7], 31);
}

}  // namespace
}  // namespace cdu
