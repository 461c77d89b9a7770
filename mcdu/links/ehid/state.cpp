/*
 * Holds the one shared state of the EHID link and frames its outgoing records.
 */
#include "mcdu/links/ehid/state.h"

#include "mcdu/common/text/bytes.h"
#include "mcdu/links/modSocket.h"

EhidState ehid;

bool EhidSend(EhidRequest type, const std::string& payload) {
  // The length includes the header: the two 4-byte numbers of EhidSet give 4 + 8 = 12.
  const auto length = static_cast<int16_t>(kEhidHeader + payload.size());
  return SockSend(ehid.Socket, IntToBytesBE(static_cast<int16_t>(type)) + IntToBytesBE(length) + payload);
}

void EhidSet(int32_t device, int32_t value) {
  EhidSend(EhidRequest::setDevice, LongToBytesBE(device) + LongToBytesBE(value));
}
