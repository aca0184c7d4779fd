#include "Src/nzok-calculators/UnconfirmedPrescription.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nzok-calculators/FundCalculation.h"
#include "Src/stock/Stock.h"
#include "Src/stock/transfers/LinkedLots.h"
#include "Src/verification/PackScanning.h"

bool TUnconfirmedPrescription::TakeCalculation()
{
    if (FCalc.Lines().size() > LineCount)
        throw EError("Броят на позициите не може да бъде по-голям от 3!");
    for (const TCalculatorLine* Line : FCalc.Lines())
        if (Line->UnitSalePrice <= 0)
            throw EError(Format("%s няма цена. Въведете я, преди да продадете лекарството.",
                                {Line->Article.CYR_NAME()}));
    const qint64 EarlierTry = EntryKey;
    Clear();
    EntryKey = EarlierTry;
    FCalc.Prescribe(*this, FCalc.Lines());
    for (const QString& Frozen : {InventorisedArticlesMessage(), CentrallyLockedArticlesMessage()})
        if (!Frozen.isEmpty())
            throw EError(Frozen);
    if (!AcceptShortages())
        return false;
    WarnOfLoweredDiscounts();

    LoadNobody();
    AssignNextPrescriptionNo();
    SetPaymentType(FCalc.PaymentType);
    SetIsChecked(true);
    N18Document.Assign(FCalc.N18Document);
    for (TPrescriptionItem* Item : Items()) // only now, when no question can stop the sale
        Item->ConvertGeneralStoreDeliveries();
    return true;
}

bool TUnconfirmedPrescription::AcceptShortages() const
{
    return std::ranges::all_of(Items(), [](const TPrescriptionItem* Item) {
        const QString Medicine = Item->Article.NZOK_CODE() + ' ' + Item->Article.CYR_NAME();
        if (Item->GivenQuantity() == 0) {
            QStringList Told{"Няма налично количество от \r\n" + Medicine + "!", Item->FreeStoreNote(),
                             HeldBackNote(Item->Article.ID(), dkNZOK)};
            Told.removeAll({});
            ShowError(Told.join("\r\n"));
            return false;
        }
        return Item->GivenQuantity() == Item->PrescribedQuantity() ||
               !ConfirmStaying(Format(
                   "Недостатъчна наличност по продукт: \r\n%s\r\nПредписано кол.: %d Отпуснато кол.: %d\r\n"
                   "Желаете ли да останете и да редактирате данните?",
                   {Medicine, Item->PrescribedQuantity(), Item->GivenQuantity()}));
    });
}

void TUnconfirmedPrescription::WarnOfLoweredDiscounts() const
{
    const auto IsLowered = [this](const TPrescriptionItem* Item) {
        return Currency(Item->Discount()) < Currency(FCalc.FindItemByArticle(Item->Article.ID())->Discount);
    };
    if (std::ranges::any_of(Items(), IsLowered))
        ShowWarning(Format("Отстъпката е намалена заради ограничението за цени.\r\nПациентът плаща %m",
                           {PatientTotal()}));
}

// Loads the patient and the doctor who stand for unknown ones. A database from elsewhere may lack them: then
// they are added.
void TUnconfirmedPrescription::LoadNobody()
{
    const auto Mend = [](const QString& Failure, const QStringList& Statements) {
        try {
            ChangeDatabase({lkSales}, [&] {
                for (const QString& Sql : Statements)
                    ExecSQL(Sql);
            });
        } catch (const EError& Error) {
            throw EError(Failure + "\r\n" + Error.Message());
        }
    };
    const QString AsPatient =
        "UPDATE OR INSERT INTO PATIENT (ID, EGN, DISCOUNT_NZOK) VALUES (0, '0000000000', 0)";
    if (!Customer.Load(0))
        Mend(
            "Грешка при създаване на пациент по подразбиране!",
            {R"(INSERT INTO CUSTOMER (ID, NAME, ADDRESS, DISCOUNT, SOCIAL_STATUS, NUMBER_OF_CHILDREN, DIAGNOSIS, DESCRIPTION)
                VALUES (0, 'Пациент - непотвърдени рецепти', '', 0, '', '', '', ''))",
             AsPatient});
    else if (!Customer.IsPatient())
        Mend("Грешка при актуализиране на пациент по подразбиране!", {AsPatient});
    if (!Doctor.Load(0))
        Mend("Грешка при създаване на лекар по подразбиране!",
             {R"(INSERT INTO DOCTOR (ID, NAME, UIN, PRACTICE_NO, SPECIALTY_ID)
                 VALUES (0, 'Лекар - непотвърдени рецепти', '0000000000', '0000000000', 0))"});
    Check(Customer.Load(0) && Doctor.Load(0), "The people of unconfirmed prescriptions can't be read");
}

void TUnconfirmedPrescription::TellCalculation() const
{
    FCalc.Discount = Discount();
    for (const TPrescriptionItem* Item : Items()) {
        TCalculatorLine& Line = *FCalc.FindItemByArticle(Item->Article.ID());
        Line.SetQuantity(Item->GivenQuantity());
        Line.UnitSalePrice = Item->UnitSalePrice();
        Line.Discount = Item->Discount();
        Line.EMVSInfo = Item->EMVSInfo;
    }
}

void TUnconfirmedPrescription::SendPacks()
{
    if (!HasEMVSItems())
        return;
    SendEMVSPendingPacks(pdSale, ID());
    for (TPrescriptionItem* Item : Items())
        if (Item->EMVSBarcodesCount() > 0)
            Item->EMVSInfo.LoadFromDB(Item->Parts().first()->ID);
}

TReceiptSource TUnconfirmedPrescription::Receipt() const
{
    TReceiptSource Source = FCalc.Receipt();
    Source.DocumentID = ID();
    Source.DocumentNo = PrescriptionNo();
    return Source;
}

void OfferLinkedArticlesTransfer(const TFundCalculation& Calc)
{
    TLinkedNZOKArticleTransferInfoItems Short;
    for (const TCalculatorLine* Line : Calc.Lines())
        if (!Line->Article.NZOK_CODE().isEmpty())
            Short.AddIfShort(Line->Article.ID(), Line->Quantity());
    if (Short.isEmpty() ||
        !Confirm("По следните стоки няма достатъчна наличност: \r\n\r\n" + Short.CodesText() +
                 "\r\n\r\nКъм тях обаче съществуват свързани стоки с наличност.\r\n"
                 "Желаете ли да трансферирате количества от тях?"))
        return;
    for (const TLinkedNZOKArticleTransferInfo& Line : Short)
        ExecuteLinkedNZOKArticlesTransfer(Line.NZOKCode, false, Line.Quantity, false);
}
