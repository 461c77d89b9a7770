// The prediction run: flies a copy of the plan in time steps and notes where the aircraft will climb, level off,
// descend and slow down, with times, altitudes, speeds and fuel at every fix. It touches nothing outside itself:
// the driver takes the inputs, calls the passes and hands the results back.
#pragma once

#include <string_view>
#include <vector>

#include "mcdu/common/geometry.h"
#include "mcdu/predictions/run/path_records.h"
#include "mcdu/predictions/run/run_state.h"

class PredictionRun : public RunState {
 public:
  explicit PredictionRun(RunInputs inputs);  // puts the predicted aircraft at its start

  bool Pass();    // flies one time step; false: the flight is over
  void Finish();  // once after the last pass: closing records, highest altitude and fuel left

  RunInputs in;  // its memory, missed approach, holding speed and type record change with the run
  PathRecords path;

 private:
  enum class Flow {
    goOn,     // the pass goes on to its end
    reenter,  // a leg has ended: the next one is flown from here at the same moment
    end,      // the flight is over
  };
  Flow Fly();

  // run_setup.cpp
  void BeginWhereItStands();
  void ChooseSpeeds();
  void MeasurePlan();
  void EstimateTopOfDescent();
  void MarkClimbLegs();
  void PlaceAircraft();
  void DrawStart();
  void DrawFirstFix();
  void DrawFix(const LegRec& leg);

  // run_legs.cpp: which leg is flown, and how far it goes
  bool TakeLeg();
  bool SkipManual();
  Flow NextLeg(bool jump);
  void ConvertDmeLeg();
  void ChooseTimeStep();
  void ChooseCourse();
  void EndSpecialLeg();

  // run_speeds.cpp
  int PhaseFlown() const;
  void SetTargetSpeed();
  void ChangeSpeed();
  int16_t SpeedShown() const;

  // run_targets.cpp: the altitude to climb or descend to
  void FindAltitudeTarget();
  void FindClimbTarget(int from);
  void FindDescentTarget(int from);
  void BeginDescentTo(int leg);
  bool Due(int leg) const;
  bool AnyDue(int from, double wellBelow) const;
  double SineTo(int leg) const;
  double TargetAltitude(int leg) const;
  double TrackTo(int leg) const;
  double WayTo(int leg) const;
  void PlanForUpperLimits();
  void FindTargets();
  bool PassedBelow(int leg, int next) const;
  double PathAt(int leg, int target) const;
  void MeasureLeg(int leg);

  // run_climb.cpp
  void Climb();
  double ClimbStep();
  void Cruise();
  void PlaceTopOfClimb();

  // run_descent.cpp
  void PlaceTopOfDescent();
  void Descend();
  void DescendStep();

  // run_points.cpp: points without a fix
  LegRec& AddPoint(std::string_view ident, double altitude);
  LegRec& ReusePoint(std::string_view ident, double altitude);
  LegRec& ReplacePoint(int row, std::string_view ident, double altitude);
  void FillRecord(double altitude);
  void DrawPoint(std::string_view ident, double altitude);
  void PlaceEqualTimePoint();
  void PlaceSpeedLimits();
  void PlaceDeceleration();
  void PlaceLevelOffs();

  // run_movement.cpp
  void Move();
  void Advance(double course);
  void JumpTo(double lat, double lon);
  void Turn();
  double TrackError() const;
  void AimAlongRadial();
  double RadiusAt(double airspeed) const;
  void AnticipateTurn();
  double CourseOnwards(int row) const;
  void MeasureDetour();
  double TurnInDescent(int row, double altitude) const;
  void StartFuelCount();
  void CountFuel(double seconds);
  void EndFuelCount();

  // run_passage.cpp
  Flow Passage();
  void LimitAnticipation();
  bool PassedBeside() const;
  const LegRec& StartOfLeg() const;
  void StorePredictions();
  void FillFixRecord();
  void StoreAltitude(double altitude);
  void StorePhaseAndSpeed();
  void WriteFixRecord();

  // run_hold.cpp
  Flow Hold();
  void ArriveAtHold();
  double LevelInHold(int hold) const;
  double AltitudeAfterHold(double seconds);

  // run_path.cpp: the path between the fixes and its end
  bool DrawPath();
  void AimAlongLeg();
  void LogPass();
  void DrawDestinationRunway();
  void DrawFixInformation();
  void DrawMissedApproach();

  LegRec& To() { return PredLegs[LegIdx]; }  // the leg being flown
  const LegRec& To() const { return PredLegs[LegIdx]; }
  int ActiveLeg() const { return in.SetData.ActiveLeg; }
  bool Descending() const { return PreDescentRun < 0; }
  bool ActiveIsDirect() const { return PredLegs[ActiveLeg()].Code & kLegDirectTo; }
  bool OnRadial() const;  // the aircraft flies along a radial that the pilot has chosen, on a leg that is not drawn
  double CourseFrom(const LegRec& from, const LegRec& to) const;
  double DistanceTo(int leg) const;  // from the predicted aircraft
  const GeoPosition& Here() const;
  const GeoPosition& At(int leg) const;

  // Kept between passes, since a flight asks for many thousand distances.
  mutable GeoPosition here_;
  mutable std::vector<GeoPosition> places_;  // of the legs
  GeoPosition aircraft_, destination_;
};
