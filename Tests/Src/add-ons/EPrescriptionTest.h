#pragma once

#include "Src/add-ons/EPrescriptionAddOn.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/sale/Sale.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Src/sale/counter/Counter.h"

#include <QPlainTextEdit>
#include <QTimer>

// A counter with the health system behind it. A patient whom the pharmacy doesn't know yet has a white
// prescription: two packs of aspirin, which may be replaced by another medicine, and a bottle of the syrup.
class TEPrescriptionTest : public TCounterTest {
protected:
    using EFault = TSimulatedGateway::EFault;
    using TWork = std::function<void(TForm& Editor)>;

    static inline const QString EGN = "7523169263", NRN = "26001A000077";

    TEPrescriptionTest()
    {
        ConnectEPrescriptions();
        ConnectEPrescriptionSales();
        SaleAddOns = {MakeEPrescriptionAddOn};
        OnTakenBack = {AnnulTakenBack};
        AppOptions->SetDirectSaleType(dstAutomaticLots);
        AppOptions->SetShowPrescriptionNoOnConfirm(false);
        Change("UPDATE ARTICLE SET WITH_PRESCRIPTION_ONLY = 'T' WHERE ID = :ID", {{"ID", Aspirin}});
        GiveCode(Aspirin, "501");
        GiveCode(Syrup, "502");
        Gateway.Health.Prescribe(
            {NRN,
             "T1",
             {{"501", "Аспирин", 2},
              {.Code = "502", .Name = "Сироп", .Quantity = 1, .MayBeSubstituted = false}},
             {1, EGN, "Неда Иванова Колева"},
             "0100019999"});
    }
    ~TEPrescriptionTest() override
    {
        SaleAddOns.clear();
        OnTakenBack.clear();
        SalesListHooks = {};
    }

    static void GiveCode(int ArticleID, const QString& Code)
    {
        Change("UPDATE OR INSERT INTO ARTICLE_IAL_INFO (ID, NSCRLP_CODE) VALUES (:ID, :CODE)",
               {{"ID", ArticleID}, {"CODE", Code}});
    }

    // Opens the lookup, enters the number and does Work there.
    void LookUp(const QString& Number, const TWork& Work)
    {
        Answers.Do([&](TForm& Lookup) {
            Scan(Number);
            Work(Lookup);
            Lookup.CloseWith(mrCancel);
        });
        ShowEPrescriptionLookup();
    }

    // Opens the prescription of that number in the sale's editor, and does Work there.
    void Dispense(const QString& Number, const TWork& Work, int MessagesAtOpening = 0)
    {
        LookUp(Number, [&](TForm&) { Open(Work, MessagesAtOpening); });
    }

    void Open(const TWork& Work, int MessagesAtOpening = 0)
    {
        ExpectEditor(Work, MessagesAtOpening);
        Press(Qt::Key_Return);
    }

    // Does Work in the editor that opens next, after some messages were answered.
    void ExpectEditor(const TWork& Work, int MessagesAtOpening = 0)
    {
        for (int Count = 0; Count <= MessagesAtOpening; ++Count)
            Answers.Do([=, this](TForm& Form) {
                if (!dynamic_cast<TSaleHost*>(&Form)) {
                    const auto* Memo = Form.findChild<QPlainTextEdit*>();
                    ToldAtOpening = Memo ? Memo->toPlainText() : Answers.Seen().last();
                    QTimer::singleShot(0, [] { QApplication::activeModalWidget()->activateWindow(); });
                    return Form.CloseWith(mrOk);
                }
                QCoreApplication::processEvents();
                Return(Form);
                Work(Form);
            });
    }

    QString Confirmed()
    {
        return Told([] { Press(Qt::Key_F3); });
    }

    int Sent(const QString& MessageType) { return int(Gateway.Health.Received(MessageType).size()); }

    QString ToldAtOpening;
    TTestGateway Gateway;
};
