#pragma once

class TPatchVariables;
class TXMLNode;

// Shall a command of a patch run? Conditions beside each other are alternatives; one within another must hold
// together with it.
bool CommandConditionsHold(const TXMLNode& Command, const TPatchVariables& Variables);

// Raises for a condition that this program doesn't understand.
void CheckConditions(const TXMLNode& Command);
