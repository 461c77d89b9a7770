/*
 * Hands the address of each function in the list to platform::Provide under the library name
 * "cdu". The list is expanded twice, first into declarations and then into registrations, so a
 * name added there gets both, and the program does not link unless some linked code defines it.
 */
#include "simulator/linked_cdu.h"

#include "platform/library.h"

// Every export that the main program uses. The types stand with the exports; here only the addresses matter.
#define EXPORTS(each)                                                                                                 \
  each(fsInitialize) each(fsInitializeH) each(whichFS) each(fsProgSet) each(fsReadData) each(fsRequest) each(fsReadD) \
      each(fsReadL) each(fsReadI) each(fsReadB) each(fsWriteD) each(fsWriteL) each(fsWriteI) each(fsWriteB)           \
          each(fsReadTime) each(fsGround) each(fsExtras) each(fsWeights) each(fsControls) each(fsControlsIn)          \
              each(fsEngines) each(fsFuelEx) each(fsWritePos) each(fsNavs) each(fsNavIDs) each(fsComXpdr) each(fsILS) \
                  each(fsAutoPilotRead) each(setAPHdg) each(setAPMaster) each(fsWind) each(LayerTop) each(fsWXLayer)  \
                      each(fsMCPModes) each(fsMCPFlags) each(fsPanelRead) each(fsAPModesRead) each(fsCheck)           \
                          each(fsCDUModes) each(AirbusExtra) each(qxKeyIn) each(fsRemoteCDU) each(fsStandAlone)       \
                              each(fsQXSpeeds) each(qxInstData) each(qxFailures) each(getTVRKSettings)                \
                                  each(setTVRKWaypoint) each(PushRemote) each(PopRemote) each(fsWriteNetDir)          \
                                      each(fsReadNetDir)

// C linkage keeps the parameters out of the symbol, so this one made-up signature links with each
// export. It serves only to take the address; a call through it would pass the wrong arguments.
#define DECLARE(name) extern "C" int name();
EXPORTS(DECLARE)

namespace simulator {

void ProvideCdu() {
// The looked-up name and the address come from the same word, so fsReadD is provided as "fsReadD".
#define PROVIDE(name) platform::Provide("cdu", #name, reinterpret_cast<void*>(&name));
  EXPORTS(PROVIDE)
}

}  // namespace simulator
