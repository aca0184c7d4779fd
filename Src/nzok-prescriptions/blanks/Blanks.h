#pragma once

class QWidget;
class TPrescription;

// Asks who receives the medicines, which template to print and in which order the lines go onto it, and
// prints the fund's blank on the printer for prescriptions.
void PrintBlank(TPrescription& Prescription);

// The window in which the pharmacy keeps its templates.
void EditBlankTemplates(QWidget* Owner);
