#pragma once

#include "Src/core/N18Mode.h"
#include "Src/fiscal/checks/UniqueNumber.h"
#include "Src/fiscal/receipts/PrintReceipt.h"
#include "Tests/Peers/desk/CashDesk.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QTemporaryDir>

#include <gmock/gmock-matchers.h>

inline Currency Lv(double Amount)
{
    return Currency(Amount);
}

inline TReceiptLine SoldLine(const QString& Name, int Quantity, double Total, double VAT = 20)
{
    return {.Name = Name,
            .Measure = "оп.",
            .Quantity = Quantity,
            .GroupID = 1,
            .Gross = Lv(Total),
            .Total = Lv(Total),
            .VAT = VAT};
}

inline void PayPartly(TReceiptSource& Sale, TPaymentType PaymentType, Currency Amount)
{
    Sale.PaymentTypeID = ptMixed;
    Sale.MixedPayments.SetSaleTotalPrice(Sale.Total);
    Sale.MixedPayments.SetPayment(PaymentType, Amount);
}

// A workstation with a stored sale that has no receipt yet: two articles with 10 % off, 16.20 in cash.
class TCounterTest : public TOpenPharmacyTest {
protected:
    TCounterTest()
    {
        FDOptions().ProgramFolder = Folder.path();
        Unprint();
        Document.Load(Sale.DocumentID);
    }

    ~TCounterTest() override
    {
        N18Mode = true;
        FDOptions() = {};
    }

    void Unprint()
    {
        Change("UPDATE SALE SET IS_TICKET_PRINTED = 'F' WHERE ID = :ID", {{"ID", Sale.DocumentID}});
        Change("UPDATE N18_SALE SET FD_DOCUMENT_NO = 0 WHERE ID = :ID", {{"ID", Sale.DocumentID}});
    }

    // A prescription for which the patient pays 4.00 by this type of payment, and the fund 6.00.
    TReceiptSource Prescription(TPaymentType PaymentType = ptCash) const
    {
        TReceiptSource Source{.Kind = EReceiptKind::Prescription,
                              .DocumentID = Sale.DocumentID,
                              .DocumentNo = 77,
                              .Date = N18Now(),
                              .PaymentTypeID = PaymentType,
                              .Total = 4,
                              .Lines = {SoldLine("Престариум", 1, 4)}};
        Source.Lines[0].FundShare = 6;
        return Source;
    }

    // The stored mark that a receipt was printed, and the receipt's number: "T 12".
    QString Stored() const
    {
        return GetQueryValue(R"(SELECT S.IS_TICKET_PRINTED || ' ' || N.FD_DOCUMENT_NO
                                FROM SALE S
                                JOIN N18_SALE N ON N.ID = S.ID
                                WHERE S.ID = :ID)",
                             {{"ID", Sale.DocumentID}})
            .toString();
    }

    static int Notes() { return GetQueryValue("SELECT COUNT(*) FROM PENDING_RECEIPT").toInt(); }
    EReceipt Print() { return PrintReceipt(Sale, Document); }

    QTemporaryDir Folder;
    TAppAdvancedOptions& Advanced = *AppOptions->AdvancedOptions();
    TReceiptSource Sale{
        .DocumentID = GetQueryValue("SELECT MAX(ID) FROM SALE").toInt(),
        .DocumentNo = 1234,
        .UserID = GetCurrentUserID(),
        .Total = Lv(16.2),
        .Discount = 10,
        .Lines = {SoldLine("Аспирин 500 мг", 2, 10), SoldLine("Витамин С 500 мг", 1, 8)},
    };
    TN18Document Document;
};

// The same for tests that run with each family of devices.
class TDeviceTest : public TCounterTest, public testing::WithParamInterface<QString> {
protected:
    TCashDesk Desk{GetParam()};
    TTill& Till = Desk.Device->Till;
};

#define ON_EVERY_FAMILY(Suite)                                                                               \
    INSTANTIATE_TEST_SUITE_P(On, Suite, testing::ValuesIn(SimulatedFamilies()), [](const auto& Case) {       \
        return QString(Case.param).replace('-', '_').toStdString();                                          \
    })
