#include "mcdu/lifecycle/program.h"

#include "mcdu/common/unit.h"
#include "mcdu/panel/frmCDU.h"

namespace {

std::unique_ptr<frmCDU> mainWindow;

}  // namespace

void Form_Load() {
  FirstStage();
  SecondStage();
}

void Form_Unload() {
  ExitProgram();
}

frmCDU* MainWindow() {
  return mainWindow.get();
}

void MakeMainWindow() {
  mainWindow = std::make_unique<frmCDU>();
}

void CloseMainWindow() {
  mainWindow.reset();
}
