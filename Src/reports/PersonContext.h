#pragma once

#include <QObject>

// The doctor, or the patient, on whom the dialog of his dispensed medicines opens:
//
//     TPersonReportContext Doctor(Prescription.DOCTOR_ID());
//     PreviewReport("Отпуснати лекарства от лекар - НЗОК", &Doctor);
struct TPersonReportContext : QObject {
    explicit TPersonReportContext(int ID) : ID(ID) {}
    const int ID;
};
