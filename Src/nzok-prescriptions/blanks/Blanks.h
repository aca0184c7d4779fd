#pragma once

class QWidget;
class TPrescription;

// Asks for the recipient of the medicines, the template and the order of the lines, and prints the fund's
// blank on the printer for prescriptions.
void PrintBlank(TPrescription& Prescription);

// Opens the window with the pharmacy's templates.
void EditBlankTemplates(QWidget* Owner);
