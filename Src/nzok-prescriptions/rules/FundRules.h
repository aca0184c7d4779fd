#pragma once

#include <QString>

class TPrescription;

// Goes through the fund's rules in their order, before a prescription is saved. Each rule that it breaks
// tells the pharmacist why the fund may refuse it; some stop there, most ask whether he wants to correct it.
//
// True when the prescription may be saved. Otherwise FieldName is the field to correct, and ItemIndex its
// line (-1 for the head): "EGN" (the doctor), "PatientEGN", "PrescriptionNo", "FormNo", "ProtocolNo",
// "ProtocolDate", "PrescriptionDate", "PrescriptionPeriod", "DispDatePrevPart", "SALE_DATE", "AmbSheetNo",
// "PatientBookletNoVisual"; "NZOK_CODE", "MKB", "PrescribedQuantity", "GivenQuantity", "ItemPeriod",
// "UnitSalePrice". He may have lowered the fund's share meanwhile, so after false the lines must be shown
// anew. Where the money is settled he can't, and is told what he can do.
bool Validate(TPrescription& Prescription, QString& FieldName, int& ItemIndex, bool IsMoneySettled = false);
