#pragma once

#include <QByteArray>

// The e-prescription hub, which knows one prescription of the sample's patient.
inline constexpr char SampleHubBarcode[] = "9000000001";
QByteArray AnswerAsHub(const QByteArray& Command);

// The revenue agency: everybody is insured, but for one patient of the sample, who has missed four months.
inline constexpr char SampleUninsuredEGN[] = "8505179801";
QByteArray AnswerAsRevenueAgency(const QByteArray& Request);
