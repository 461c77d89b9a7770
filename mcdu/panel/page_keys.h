// The keys that choose a page, turn within one or confirm a modification. Every source of keys calls them: the panel,
// the PC keyboard, macros and cockpit units.
#pragma once

void keyDIR_Click();
void keyPROG_Click();
void keyPERF_Click();
void keyINIT_Click();
void keyDATA_Click();
void keyLEGS_Click();  // F-PLN
void keyRADNAV_Click();
void keyFUELPRED_Click();
void keySECFPLN_Click();
void keyATCCOMM_Click();
void keyMENU_Click();  // MCDU MENU
void keyAIRPORT_Click();

void keyNEXT_Click();
void keyPREV_Click();
void keyMOVEUP_Click();  // slew keys
void keyMOVEDOWN_Click();
void KeyEx1_Click();  // NEXT PAGE again, on keypads that have it
void KeyEx2_Click();  // the down slew key again

void keyEXEC_Click();
