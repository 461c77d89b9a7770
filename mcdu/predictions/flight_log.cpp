/*
 * Writes the text log of one prediction run. Begin opens the file and puts down the starting
 * values, the legs and a first point; Add appends a line for a point; End adds the time taken and
 * closes the file. The result of opening is kept in open_, and without an open file the later
 * calls do nothing.
 */
#include "mcdu/predictions/flight_log.h"

#include "mcdu/common/text/texts.h"
#include "mcdu/predictions/state.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"

// The calculation calls this before HandBack::Begin, so the speeds and rates logged are the stored
// ones, not yet completed for the run.
void FlightLog::Begin() {
  open_ = file_.Open("CduLog.Txt");
  if (!open_) return;
  const auto key = [this](const char* name, Number value) { file_.Line(name + SignedText(value) + " "); };
  key("CLBSPE", CduData.ClbSpeed);
  key("CLBRTE", CduData.ClbRate);
  key("CLBMCH", CduData.ClbMach);
  key("CRZALT", CruiseAltOf(SetData));
  if (runs.Memory.PredMaxAlt != 0) {
    key("MAXALT", runs.Memory.PredMaxAlt);
  } else {
    file_.Line("MAXALT");  // the first run
  }
  key("CRZSPE", CduData.CrzSpeed);
  key("CRZMCH", CduData.CrzMach);
  key("DESSPE", CduData.DesSpeed);
  key("DESRTE", CduData.DesRate);
  key("DESMCH", CduData.DesMach);

  const auto airport = [this](const Text<4>& icao, const Text<4>& runway) {
    file_.Line(std::string(icao.Full()) + std::string(runway.Full()));
  };
  file_.Line(" ");
  airport(SetData.OrigIcao, SetData.OrigRwy);
  for (const LegRec& leg : plan.FlightLegs) {
    file_.Line(std::string(leg.Ident.Full()) + Format(leg.Lat, "00.0000") + " " + Format(leg.Lon, "000.0000") + " " +
               Format(leg.Speed, "000") + "/" + Format(leg.AltCstr, "00000"));
  }
  airport(SetData.DestIcao, SetData.DestRwy);
  file_.Line(" ");
  file_.Line("Time    NM Done DTG     Lat     Lon      TGTIAS  IAS    ALT   HDG NEXT WPT");

  LogPoint start;
  // The total of the previous run, because the new one has not flown yet. Element 0 of the plan
  // must exist here; the caller starts a run only with legs.
  start.DistFlown = predictions.PrevRunDist;
  start.Ident = plan.FlightLegs[0].Ident;
  Add(start);
}

void FlightLog::Add(const LogPoint& point) {
  if (!open_) return;
  std::string line = ZuluTime(point.PredTime) + " " + Format(point.DistFlown, "00000.0") + " ";
  // The destination's line leaves this column out and ends in DEST instead of an ident.
  if (!point.destination) line += Format(point.DistToGo, "00000.0") + " ";
  line += Format(point.Lat, "00.0000") + " " + Format(point.Lon, "000.0000") + " RIAS" + Format(point.TgtIas, "000") +
          " SPE" + Format(point.PredIas, "000") + " " + Format(point.Alt, "00000") + " " + Format(point.Track, "000");
  file_.Line(line + " " + (point.destination ? "DEST" : std::string(point.Ident.Full())));
}

void FlightLog::End(double seconds) {
  if (!open_) return;
  file_.Line(platform::DateText() + " " + platform::TimeText() + " " + SignedText(seconds));
  file_.Close();
}
