#pragma once

#include "Src/counter/blank/BlankLines.h"
#include "Src/counter/closing/SaleHost.h"
#include "Src/nzok-prescriptions/model/Prescription.h"

// One medicine on the fund's blank, in the order in which it is typed: diagnosis, code, quantity, days,
// price. The line below the fields shows what follows from them.
class TPrescriptionLine : public TBlankLine {
    Q_OBJECT
    CONTROL(TTypedField, edMKB);
    CONTROL(TTypedField, edPackQuantity, 20);
    CONTROL(TDVObjectEdit, edItemPeriod, "ItemPeriod", "#", TNumberRange{0, 999});
    CONTROL(TDVObjectEdit, edUnitSalePrice, "UnitSalePrice", "0.00", TNumberRange{0, 999999});
    CONTROL(TDVObjectEdit, edPatientPrice, "PatientPrice", "0.00", TNumberRange{0, 9999999});
    CONTROL(QLabel, lblDiseaseName);
    CONTROL(QLabel, lblFacts);
    CONTROL(QLabel, lblFundInfo);
    ACTION(acGenerateLot, "Генериране на доставка", "Ctrl+F2");
    ACTION(acLinkedTransfer, "Трансфер от свързани стоки", "Shift+F2");
    ACTION(acCodesTransfer, "Прехвърляне на наличности по стоки", "Ctrl+Shift+M");
    ACTION(acPriceFromBuyPrice, "Отстъпка до покупна цена", "Shift+F4");
    ACTION(acTreatmentDuration, "Продължителност на лечението", "");

public:
    TPrescriptionLine(TBlankEditorForm& Editor, TPrescription& Prescription, int Index);

    TPrescriptionItem& Line() const override { return FPrescription.GetItem(FIndex); }
    void Focus() override;
    void FocusField(const QString& Name); // takes the names that the fund's rules use

    // Enters the line without the user, and without the window of lots. Answers a sentence when something
    // went wrong, or else nothing.
    QString Import(const TImportedLine& Imported);

protected:
    bool TakeArticle(const QString& Typed) override;
    bool SelectArticle() override;
    void TakeQuantity(const QString& Typed) override;
    void DropQuantity() override;
    void Distribute() override;
    void Remove() override { FPrescription.DeleteItem(FIndex); }
    void GoToDiscount() override;
    void ShowLine(ELineStage Stage, bool MayChange) override;

private:
    QDate SaleDay() const { return FPrescription.SaleDate().date(); }
    bool OffersMKBAbove() const;
    QString MKB() const; // a line without a medicine proposes the diagnosis of the line above
    QString Facts() const;
    void MKBTyped(const QString& Text);
    void SetMKB(const QString& Code);
    void SelectDisease();
    QString WhyNotPaid(const QString& Code) const;
    void SetArticle(int ArticleID);
    void TakePacks(const QString& Typed);
    void Prescribe(int Quantity);
    bool TakeFromLot(int LotID);
    void Price();
    void Recalculate();
    void acGenerateLotExecute();
    void acLinkedTransferExecute();
    void acCodesTransferExecute();
    void acPriceFromBuyPriceExecute();
    void acTreatmentDurationExecute();

    TPrescription& FPrescription;
    const bool FMayDiscount;
    int FScannedLotID = -1; // set until the quantity has been taken from it
};
