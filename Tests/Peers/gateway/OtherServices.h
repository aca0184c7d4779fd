#pragma once

#include <QByteArray>

// The e-prescription hub. It knows one prescription, for the sample's patient.
inline constexpr char SampleHubBarcode[] = "9000000001";
QByteArray AnswerAsHub(const QByteArray& Command);

// The revenue agency. Everybody is insured except for this
// patient of the sample, who hasn't paid for four months.
inline constexpr char SampleUninsuredEGN[] = "8505179801";
QByteArray AnswerAsRevenueAgency(const QByteArray& Request);
