// SEC INDEX: what can be done with the secondary plan.
#include "mcdu/flightplan/secondary.h"
#include "mcdu/pages/builders.h"
#include "mcdu/state/screen.h"

void BuildSecIndex() {
  screen.PageText = SecondaryHasOrigin()
                        ? "[clr][tit]SEC INDEX[pag] [tl1]&lb{COPY ACTIVE[tr2]PERF>[tr1]INIT>[tl2]&wh<SEC FPLN"
                          "[tl3]&lb{DELETE SEC[tl4]&am{ACTIVATE SEC"
                        : "[clr][tit]SEC INDEX[pag] [tl1]&lb{COPY ACTIVE[tr1]INIT>[tl2]&wh<SEC F-PLN";
}
