#pragma once

#include <QDateTime>
#include <QStringList>

// What the editors of sales and prescriptions need to know about a patient.

bool HasNZOKPrescriptionSales(int CustomerID);
int FindPatientBooklet(int PatientID, const QString& BookletNo); // -1 when the patient has no such booklet
bool PatientDiseaseExists(const QString& MKB, int PatientID, int ExceptID = -1);

// A line for each sale to the customer on a veteran's
// prescription: its number, the prescription's, and the date.
QStringList ListCustomerVeteranSales(int CustomerID, int ExceptSaleID, const QDateTime& Start,
                                     const QDateTime& End);
