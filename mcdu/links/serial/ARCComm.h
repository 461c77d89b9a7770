// A serial port with a receive buffer. It has no timer of its own: everything happens in the calls of its host.
#pragma once

#include <functional>
#include <string>

#include "platform/serial.h"

class ARCComm {
 public:
  // Opens the port, closing it first when it is open. A port that is missing or in use fails silently. One that refuses
  // its settings brings a message box, in which events run; only the first time, later it is traced.
  bool InitCom() { return InitCom(ComPort, ComSettings); }
  bool InitCom(const std::string& name, const std::string& settings);
  bool FinCom();  // false: it was not open
  bool Usable() const { return port.IsOpen() && !port.Gone(); }

  bool WriteData(const std::string& text);  // false: not every byte was written
  // Writes the text, and again at each poll that does not bring the answer. SendAndReceived tells how it ended.
  void WriteAndWaitFor(const std::string& text, const std::string& awaited);

  void CommTime_Tick();   // one poll: takes what waits at the port into the buffer
  std::string GetData();  // empties the buffer

  std::string ComPort = "Com2:", ComSettings = "38400,N,8,1";
  int WriteAndWaitForRetries = 10;
  int MaximumChars = 255;  // a buffer that holds so many drops what comes; 0 or less: no limit

  std::function<void()> DataIn;  // a burst has ended, and no answer is awaited
  // Sent and received are empty when the write failed or the answer never came.
  std::function<void(const std::string& sent, const std::string& received, const std::string& awaited)> SendAndReceived;

 private:
  void Complain(const std::string& message);
  void EndBurst();
  void Resend();
  void EndWait(const std::string& sent, const std::string& received, const std::string& awaited);

  platform::Port port;
  bool complained = false;
  std::string ReceiveBuffer;
  bool DataArriving = false;
  std::string PendingText, AwaitedText;
  bool AwaitingAnswer = false;
  int ResendCount = 0;
};
