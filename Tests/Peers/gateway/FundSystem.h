#pragma once

#include <QByteArray>
#include <QDate>
#include <QList>
#include <QMap>

#include <atomic>

class TXMLNode;

// The fund's information system behind the gateway, which keeps the files that are copied to it until they
// are sent on. It refuses what comes in a wrong order: a file that wasn't copied before, a report that isn't
// well-formed, an invoice without its notice, or one with a wrong sum or a number that was used before.
//
// When somebody has asked for the status of a report, the fund processes it: the period gets a notice for
// people insured here and one for foreigners, over what the report claims for them.
class TFundSystem {
public:
    explicit TFundSystem(const QString& PharmacyNo = "2203000001") : FPharmacyNo(PharmacyNo) {}

    void TakeCopy(const QByteArray& Multipart, TXMLNode& Reply); // answers /upldfl
    QString Answer(const QByteArray& Request);                   // answers /nhifServices: the inner document

    // It takes the next file, but the answer with the file's number is lost.
    std::atomic<bool> LosesNextAnswer = false;
    std::atomic<bool> RefusesReports = false; // when it is asked about them, until it takes them
    bool TakeLostAnswer() { return FAnswerIsLost.exchange(false); }

    struct TFile {
        QString No, Purpose, DocumentNo = {}; // empty for a report, else the invoice's own number
        QByteArray Content = {};
        int TimesAsked = 0;
        bool IsRefused = false;
        bool IsInvoice() const { return !DocumentNo.isEmpty(); }
    };
    const QList<TFile>& Files() const { return FFiles; }

    void Process(const QByteArray& Report); // also for a report that was uploaded on the fund's own page

private:
    struct TNotice {
        QString ClaimHash, Hash, TypeCode, No, Sum, BudgetRow;
        QDate From, To;
        QByteArray File = {};
    };

    QString TakeFile(const TXMLNode& Request);
    void CheckInvoice(const TXMLNode& Invoice, const QString& Purpose) const;
    QString StatusOf(const QString& FileNo);
    void AddNotice(const TXMLNode& Invoice, const QString& BudgetRow, qint64 Cents);
    QString Notices(const TXMLNode& Request) const;
    QString Claims(const TXMLNode& Request) const;

    const QString FPharmacyNo;
    QMap<QString, QByteArray> FCopies; // by their paths
    QList<TFile> FFiles;
    QList<TNotice> FNotices;
    int FLastNo = 8000000;
    std::atomic<bool> FAnswerIsLost = false;
};
