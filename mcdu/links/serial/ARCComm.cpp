/*
 * Gathers what arrives at a serial port and, if wanted, repeats a text until its answer comes.
 * Each poll either adds bytes to the buffer, ends a burst because nothing was added, or sends the
 * pending text again. The end of a burst goes to DataIn, or is searched for the awaited text while
 * one is pending. The outcome of a wait is told through SendAndReceived.
 */
#include "mcdu/links/serial/ARCComm.h"

#include <string_view>
#include <utility>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "platform/files.h"
#include "platform/window.h"

bool ARCComm::InitCom(const std::string& name, const std::string& settings) {
  using Step = platform::Port::Step;
  const Step reached = port.Open(name, settings);
  // Read at once, before another call can replace the error.
  const int failure = platform::LastError();
  if (reached == Step::settings || reached == Step::apply) {
    Complain((reached == Step::settings ? "Unable to build Comm DCB " : "Unable to set Comm DCB ") + settings +
             " Error: " + NumText(failure));
  }
  return reached == Step::done;
}

void ARCComm::Complain(const std::string& message) {
  // The flag is set before the box opens, so a failure during its events is only traced.
  if (std::exchange(complained, true)) return WriteLog(message);
  platform::MessageBox("TORVEX-FMC", message);
}

bool ARCComm::FinCom() {
  const bool wasOpen = port.IsOpen();
  port.Close();
  return wasOpen;
}

// After a piece that fell short the rest stays back: a port that takes nothing would cost its time limit for each.
bool ARCComm::WriteData(const std::string& text) {
  constexpr size_t kPiece = 255;
  for (size_t at = 0; at < text.size(); at += kPiece) {
    const std::string_view piece = std::string_view(text).substr(at, kPiece);
    if (port.Write(piece) != piece.size()) return false;
  }
  return true;
}

void ARCComm::WriteAndWaitFor(const std::string& text, const std::string& awaited) {
  PendingText = text;
  AwaitedText = awaited;
  AwaitingAnswer = WriteData(PendingText);
  if (AwaitingAnswer) return;
  PendingText.clear();
  // Resend passes the member itself as the awaited text, so its value is saved before it is
  // emptied.
  const std::string missed = std::exchange(AwaitedText, "");
  if (SendAndReceived) SendAndReceived("", "", missed);
}

void ARCComm::CommTime_Tick() {
  constexpr size_t kMostRead = 4096;  // all that the driver holds; a peer that never pauses cannot keep the poll
  const std::string read = port.Read(kMostRead);
  // Tested before the new bytes are added, so the buffer may pass the limit: 250 and 20 make 270.
  const bool room = MaximumChars <= 0 || std::cmp_less(ReceiveBuffer.size(), MaximumChars);
  if (!read.empty() && room) {
    ReceiveBuffer += read;
    DataArriving = true;
  } else if (DataArriving) {
    EndBurst();
  } else if (AwaitingAnswer) {
    Resend();
  }
}

std::string ARCComm::GetData() {
  return std::exchange(ReceiveBuffer, "");
}

void ARCComm::EndBurst() {
  port.Drain();
  DataArriving = false;
  if (!AwaitingAnswer) {
    if (DataIn) DataIn();
  } else if (ReceiveBuffer.find(AwaitedText) != std::string::npos) {
    EndWait(PendingText, ReceiveBuffer, AwaitedText);
    // Only after the callback, which gets the buffer by reference.
    ReceiveBuffer.clear();
  } else {
    // The buffer is kept, so an answer split over two bursts is still found.
    Resend();
  }
}

void ARCComm::Resend() {
  ++ResendCount;
  WriteAndWaitFor(PendingText, AwaitedText);
  // With 10 retries the eleventh repeat ends the wait: 12 sendings in all.
  if (ResendCount > WriteAndWaitForRetries) EndWait("", "", AwaitedText);
}

void ARCComm::EndWait(const std::string& sent, const std::string& received, const std::string& awaited) {
  // Reset before the callback, so that it can begin a new wait.
  ResendCount = 0;
  AwaitingAnswer = false;
  if (SendAndReceived) SendAndReceived(sent, received, awaited);
}
