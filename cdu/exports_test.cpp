// The library as another program meets it: loaded by name, with a simulator in a process (here a thread) of its own.
#include <gmock/gmock.h>

#include <array>
#include <atomic>
#include <sstream>
#include <thread>

#include "platform/library.h"
#include "platform/simlink.h"
#include "platform/test_folder.h"
#include "simulator/offset_server.h"

namespace {

// Checks that each listed export can be found by name and returns its expected status, first
// without a link and then with a simulator served from a second thread. The table groups names by
// their pair of statuses, CheckStatuses walks it, and Library looks each name up and calls it.
// Arguments and offsets are 0, so a status computed from them is fixed too: qxVersions answers 100
// + 0. The closed pass has to come before the server exists, since from then on opening succeeds.
struct {
  int32_t closed, open;  // status without and with a link, all offsets and arguments 0
  const char* names;
} const kStatuses[] = {
    {2, 0,
     "PopLocks PopRemote PushRemote fsGenWrite fsRead256 fsRead256bis fsRead256tris fsRead56256 fsRead57256 "
     "fsReadB fsReadD fsReadI fsReadIL fsReadKB fsReadL fsReadNetDir fsWriteNetDir fsWriteF fsWriteKB fsWriteL "
     "fsWrite100 fsWrite101 fsWrite120 fsWriteB fsWriteD fsWriteI fsRequest"},
    {2, 0,
     "fsAllGears fsAxis fsAxisExtra fsCopilotAlt fsInterOthers fsProgSet fsProgSetEx fsRates fsTrimEx fsAccel sysHyd "
     "ExtThrottle fsRealThrottles Vor0Sim fsILS fsLoc2 fsNavs fsNavss fsStandby getTCAS getTCASHeader getTCASclose"},
    {2, 0,
     "MCPFlowRead fsAPModesRead fsMCPFlips fsMCPInputs fsMCPSwitch fsPanelRead fsPanelReadEx fsQXSpeeds fsRemoteCDU "
     "fsStandAlone getTVRKFlags getTVRKSettings getTVRKWaypoint qxAutopilot qxBrakes qxCDUValues qxFBW qxFDValues "
     "qxFailFlags qxFailures qxGetFix qxKeyIn qxSelex qxSetFix qxSimOverride setTVRKWaypoint fsExtendXP fsGAStuff "
     "fsGAStuffEx fsGAStuffEx2 fsxNew gaTest xpAI xpAutopilot"},
    {2, 0,
     "fsAPModesSet fsModesSet myAPAltControls myAPHdgControls setAPAT setAPFlags setAPHdg setAPHdgHold setAPVS "
     "setAileAxis setElevAxis setElevAxisEx setNDCaptain setNDCopilot fsThrottleSet MCPFlow fsWriteData fsWriteLatLon "
     "fsWritePos fsWriteEngines fsWriteEngines34"},
    {0, 0,
     "fsAngles fsAnglesEx fsCheckMessage fsControls fsControlsIn fsElectrical fsExtras fsExtrasEx fsGPSData fsGround "
     "fsLEFlaps fsReadTime fsSlipAoA fsTick fsTickMenu fsTime fsWeights fsdAngles fsEPR fsEngines fsEngines34 "
     "fsEnginesFlags fsEnginesRJ fsEnginesRJ34 fsFuelEx fsFuelExEx fsFuelTanks fsHydraulics fsOils fsOilsExtra "
     "fsOverrides fsPropRpm fsPropRpmPct fsStarterFlags fsThrottles AirbusExtra AirbusExtraEx fsAdf2 fsAutoPilotRead "
     "fsComXpdr fsComXpdrEx fsILS2Ex fsILSEx fsNavIDs"},
    {0, 0,
     "fsCDUData fsCDUExtras fsCDUModes fsCDUPath fsCheck fsEnginesWarn fsMCPFlags fsMCPModes fsModesRead fsThrust "
     "qxDimmer qxDimmer2 qxInstData qxMip qxSoundsData qxTempQNH qxMipFBW LayerTop fsWX fsWXCheck fsWXLayer fsWind "
     "getTCASLabel fsN1LimitsSet fsAPAltSet fsAPHdgSet fsAPSpeedSet fsAPVSSet fsAutoPilotSet setPage"},
    {2, 2, "setAPAlt setAPAltHold setAPIAS setAPMach setAPMaster setAPTOGA setAPATMode setFS"},
    {1, 1, "fsStbyGauges"},
    {2, 1, "getSimulator getSimulator2"},
    {2, 4, "fsRudderEx"},
    {5, 5, "qxSystemsData"},
    {2, 55, "Vor0"},
    {2, 100, "qxVersions"},
    {12345, 0, "callActiveSky"},
    {44, 0, "fsReadData fsReadDataMin"},
    {0, 1, "whichFS"},  // the title alone makes it 1
};

class Library {
 public:
  // Calls an export with pointers to 24 zeroed variables, as many as the longest of them takes.
  int32_t Call(const std::string& name) {
    // The variables serve as input and output alike, so without this the results of one export
    // would be the arguments of the next.
    for (auto& variable : variables) variable.fill(0);
    return Apply(platform::Entry("cdu", name), std::make_index_sequence<24>());
  }

  // Kept apart from Call, whose zeroed argument would close the link instead of opening it.
  int32_t Open(double open) {
    const auto initialize = reinterpret_cast<int32_t (*)(double*)>(platform::Entry("cdu", "fsInitialize"));
    return initialize(&open);
  }

 private:
  // Every export is called as if it took 24 pointers. One with fewer parameters ignores the rest;
  // that rests on the platform's C calling convention, not on the language.
  template <size_t... index>
  int32_t Apply(void* entry, std::index_sequence<index...>) {
    // No group in the table expects -1, so a missing export shows up as a mismatch and not as a
    // crash.
    if (!entry) return -1;
    return reinterpret_cast<int32_t (*)(decltype(variables[index].data())...)>(entry)(variables[index].data()...);
  }

  // Exports write doubles through these pointers. 1104 is 138 * 8, so aligning the whole aligns
  // each of the 24 as well.
  alignas(double) std::array<std::array<char, 1104>, 24> variables;
};

void CheckStatuses(Library& library, bool open) {
  int count = 0;
  for (const auto& group : kStatuses) {
    std::istringstream names(group.names);
    for (std::string name; names >> name; ++count) {
      EXPECT_EQ(library.Call(name), open ? group.open : group.closed) << name;
    }
  }
  EXPECT_EQ(count, 197);  // all but the three that open the link
}

TEST(Exports, EachReturnsItsStatusWithAndWithoutALink) {
  const platform::TestFolder folder;
  Library library;
  // 1 is kFailed: no server is found yet.
  EXPECT_EQ(library.Open(1.0), 1);
  CheckStatuses(library, false);

  platform::Server server;
  // An ASSERT leaves the test at once, so it must stand before the thread starts; destroying a
  // thread that was not joined ends the process. The title begins with neither "W" nor an empty
  // string, which gives whichFS its 1.
  ASSERT_TRUE(server.Open(2, "Simulator"));
  std::atomic<bool> end = false;
  std::thread simulator([&] {
    simulator::OffsetServer offsets;
    while (!end) {
      server.Serve(
          10, [&](const std::string& client, char* data, size_t size) { return offsets.Carry(client, data, size); });
    }
  });
  EXPECT_EQ(library.Open(1.0), 0);
  CheckStatuses(library, true);
  EXPECT_EQ(library.Open(0.0), 0);
  // Must precede the join, or the loop would never stop. The link is closed before that, while the
  // server still answers.
  end = true;
  simulator.join();
}

}  // namespace
