#pragma once

#include <QList>
#include <QMutex>
#include <QStringList>

class TXMLNode;

// The national health information system. It keeps prescriptions and what is
// left to dispense of them, and refuses to dispense more. At first it has a
// white prescription and one of the fund, for a patient of the sample.
class THealthSystem {
public:
    struct TMedication {
        QString Code;
        QString Name;
        double Quantity;
        QString NhifCode = {};
        QString MKB = {};
        bool IsByForm = false;
        bool MayBeSubstituted = true;
        QString Group = "1";
        double Dispensed = 0;
    };
    struct TPerson {
        int IdentifierType = 1;
        QString Identifier = "5504129518";
        QString Name = "Стефка Маринова Велева";
    };
    struct TPrescription {
        QString NRN;
        QString Category;
        QList<TMedication> Medications; // in the order of their sequence numbers, from 1
        TPerson Patient = {};
        QString DoctorUIN = "0100010001";
        QString PracticeNo = "2201111001";
        int Status = 0; // 0: follows from the quantities
    };

    static inline const QString SampleEGN = "5504129518", WhiteNRN = "26001A000001", FundNRN = "26001A000002";

    THealthSystem();

    void Prescribe(const TPrescription& Prescription);
    QList<double> Remaining(const QString& NRN) const;
    QStringList Received(const QString& MessageType) const;

    QString Answer(const QByteArray& GatewayRequest);

private:
    struct TDispensation {
        QString NRN;
        QString PrescriptionNRN;
        QList<double> Quantities;
        QString Lrn;
    };

    TPrescription& Find(const QString& NRN);
    void Search(const TXMLNode* Asked, TXMLNode& Answer) const;
    void Dispense(const TXMLNode* Asked, TXMLNode& Answer, bool IsTest);
    void Annul(const TXMLNode* Asked);

    mutable QMutex FMutex;
    QList<TPrescription> FPrescriptions;
    QList<TDispensation> FDispensations;
    int FLastDispensation = 0;
    QList<std::pair<QString, QString>> FReceived;
};
