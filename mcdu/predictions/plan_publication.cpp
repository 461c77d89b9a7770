/*
 * Writes the plan files for the display programs. Records are packed into a byte string, written
 * to the work folder and then copied to the shared folder, so a failed write leaves the shared
 * file as it was. The predicted path takes two calls: WritePathFile makes the work file and
 * PublishPath checks its size and hands it over. NotePublication advances the plan counter and
 * clears the pending flags.
 */
#include "mcdu/predictions/plan_publication.h"

#include <algorithm>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/flightplan/speeds.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/loop.h"

using platform::Lasts;

namespace {

std::string Work(const char* name) {
  return navdata.NavDir + name;
}
std::string Shared(const char* name) {
  return settings.DataDir + name;
}

void Remove(const std::string& path) {
  if (FileExists(path)) platform::Delete(path);
}

// The pattern of a hold travels in the fields of its leg.
LegRec HoldLeg(LegRec leg) {
  // Works on a copy of the leg, so the plan keeps its own values. Leg time and distance go into
  // CumDist and SegDist, and the heading is the outbound one: an inbound course of 90 gives 270.
  const HoldRec& hold = flight.HoldData;
  const double outbound = Norm360(hold.InboundCourse + 180);
  leg.Ident = "/H/" + std::string(hold.Turn.Full());
  leg.Name = hold.Turn.Full();
  leg.Heading = outbound;
  Assign(leg.InbdCourse, outbound);
  Assign(leg.Speed, HoldSpeed(leg, hold));
  leg.CumDist = static_cast<float>(hold.LegTime);
  leg.SegDist = static_cast<float>(hold.LegDistance);
  return leg;
}

// Twice the origin, then element 0 and the legs that are still ahead, without gaps in the plan.
std::string TemporaryPlan() {
  constexpr char kFirstLetter = 11;
  LegRec header;
  // In the air the header stays a default record, without the origin's position or ident.
  if (aircraft.OnGround) {
    header.Lat = SetData.OrigLat;
    header.Lon = SetData.OrigLon;
    header.Ident = SetData.OrigIcao.Full();
  }
  std::string bytes = Pack(header) + Pack(header);
  const auto put = [&bytes](const LegRec& leg) {
    // Tested before the ident, so a hold is written whatever its ident begins with.
    if (leg.Code & kLegHold) {
      PutField(bytes, Unshared(HoldLeg(leg)));
    } else if (leg.Ident.First() >= kFirstLetter) {
      PutField(bytes, Unshared(leg));
    }
  };
  const List<LegRec>& legs = plan.FlightLegs;
  put(legs[0]);
  // Element 0 is already written, hence the lower bound: with active leg 0 the loop starts at 1,
  // with active leg 4 the file holds element 0 and then 4 onwards.
  for (int i = std::max<int>(SetData.ActiveLeg, 1); i <= legs.Last(); ++i) put(legs[i]);
  return bytes;
}

}  // namespace

void PublishTemporaryPlan() {
  const bool written = WriteBytes(Work("ctmp.pln"), TemporaryPlan(), Lasts::thisRun);
  NotePublication();
  if (written) platform::Copy(Work("ctmp.pln"), Shared("tmp.pln"), Lasts::thisRun);
  platform::RunPending();
  // Comes after NotePublication, which has moved the counter on, and after the copy, so that the
  // number announces a file already in place.
  WritePlanCounter(predictions.PlanCounter + 2);
  fsRequest();
  platform::RunPending();
}

void RemoveTemporaryPlan() {
  Remove(Shared("tmp.pln"));
}

LegRec PublishSecondaryPlan() {
  List<LegRec>& legs = plan.SecLegs;
  // One side showing the secondary plan is enough to keep the file.
  if (legs.Empty() || (!side.ShowSecondary && !otherSide.ShowSecondary)) {
    Remove(Work("csec.pln"));
    Remove(Shared("sec.pln"));
    return {};
  }
  // A reference: the origin's position and ident are also stored in the secondary plan itself, not
  // just in the file.
  LegRec& origin = legs[0];
  origin.Lat = plan.SecSetData.OrigLat;
  origin.Lon = plan.SecSetData.OrigLon;
  origin.Ident = plan.SecSetData.OrigIcao.Full();
  std::string bytes = Pack(origin) + Pack(origin);
  // Starts at 0, so the origin can follow its two header copies once more as an ordinary record.
  for (int i = 0; i <= legs.Last(); ++i) {
    if (legs[i].Ident.First() >= kBox) PutField(bytes, Unshared(legs[i]));
  }
  const LegRec last = Unshared(legs[legs.Last()]);
  const bool written = WriteBytes(Work("csec.pln"), bytes, Lasts::thisRun);
  NotePublication();
  if (written) platform::Copy(Work("csec.pln"), Shared("sec.pln"), Lasts::thisRun);
  platform::RunPending();
  return last;
}

void WritePathFile(const std::string& records) {
  // The result is not passed on; PublishPath judges the work file by its length.
  WriteBytes(Work("cpfd.pln"), records, Lasts::thisRun);
}

void RemovePathFile() {
  Remove(Work("cpfd.pln"));
}

void RemoveRouteTexts() {
  for (const char* name : {"plan.bin", "route.bin", "outroute.bin"}) Remove(Shared(name));
}

void PublishEmptyPath() {
  LegRec none;
  none.Ident = "(NONE)";
  WritePathFile(Pack(none));
  PublishPath();
}

Published PublishPath() {
  constexpr int64_t kTooLarge = 2'000'000;  // bytes
  const int64_t length = platform::Length(Work("cpfd.pln"));
  if (length < 0) return Published::failed;
  // The limit itself is refused: 1,999,999 bytes pass, 2,000,000 do not.
  if (length >= kTooLarge) {
    WriteLog("Huge Route File " + std::to_string(length));
    return Published::tooLarge;
  }
  // An empty path takes the shared file away, so that no old path stays on display, and still
  // counts as success.
  if (length == 0) {
    Remove(Shared("pfd.pln"));
    return Published::yes;
  }
  // The slow copy goes to a name of its own, and the replacement then swaps the complete file in.
  // If either step fails, the caller reports a network error.
  const bool copied = platform::Copy(Work("cpfd.pln"), Shared("pfd.plt"), Lasts::thisRun);
  const bool replaced = copied && platform::Replace(Shared("pfd.plt"), Shared("pfd.pln"), Lasts::thisRun);
  return replaced ? Published::yes : Published::failed;
}

void NotePublication() {
  predictions.CountPlanChange();
  // Report applies the run's results only while this is off, so a flight that gets published
  // clears the way for them.
  predictions.RouteJustLoaded = false;
  predictions.PredPublishing = false;
  predictions.RecalcRequest = 0;
}
