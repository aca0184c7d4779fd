#include "Library/Controls/DVEdit.h"
#include "Platform/data/MemTable.h"
#include "Platform/db/Statement.h"
#include "Src/core/Messages.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/fund/ChosenMedicines.h"
#include "Src/report-catalogue/fund/FundReports.h"
#include "Src/report-catalogue/stock/StockSnapshot.h"
#include "Src/reports/layouts/AmountInWords.h"

#include <map>

// What went out on the fund's prescriptions, by who had supplied it.

namespace {

struct TSupplierOfLots {
    int ID = 0;
    QString Sticker;
    bool operator<(const TSupplierOfLots& Other) const
    {
        return std::tie(ID, Sticker) < std::tie(Other.ID, Other.Sticker);
    }
};

// What the chosen medicines gave and brought, article by article and supplier by supplier. The lots of a line
// share its worth by their units, to the cent.
struct TSoldBySupplier {
    struct TSold {
        const TFundClaim::TLine* Line = nullptr;
        int Units = 0;
        Currency Paid, Fund;
    };
    using TKey = std::pair<int, TSupplierOfLots>; // article and supplier
    std::map<TKey, TSold> Rows;

    TSoldBySupplier(const TFundClaim& Claim, const QSet<int>& Articles,
                    const std::function<bool(const TSupplierOfLots&)>& Has)
    {
        for (const auto& Prescription : Claim.Prescriptions())
            for (const TFundClaim::TLine& Line : Prescription.Lines)
                if (Articles.contains(Line.ArticleID))
                    Add(Line, Has);
    }

private:
    void Add(const TFundClaim::TLine& Line, const std::function<bool(const TSupplierOfLots&)>& Has)
    {
        int Units = 0;
        Currency Paid, Fund; // so far
        for (const TFundClaim::TLot& Lot : Line.Lots) {
            Units += Lot.Units;
            const double Share = Line.Given == 0 ? 1 : double(Units) / Line.Given;
            const Currency PaidNow = ToCents(Line.Paid * Share), FundNow = ToCents(Line.Fund * Share);
            if (const TSupplierOfLots Supplier{Lot.SupplierID, Lot.Sticker}; Has(Supplier)) {
                TSold& Of = Rows[{Line.ArticleID, Supplier}];
                Of.Line = &Line;
                Of.Units += Lot.Units;
                Of.Paid += PaidNow - Paid;
                Of.Fund += FundNow - Fund;
            }
            Paid = PaidNow;
            Fund = FundNow;
        }
    }
};

struct TArticlePeriodParamDialog : TRptCommonParamDialog {
    PARAMETER(int, PrescriptionType, "Тип рецепта:", fkAll,
              FundKindItems({fkPlain, fkFundsProtocol, fkSpecialistsProtocol, fkFree, fkGroup1A, fkGroup1B,
                             fkGroup1C, fkFullyPaid}));
    PARAMETER(bool, BySticker, "Според стикер на позициите от доставките");

    TArticlePeriodParamDialog()
        : TRptCommonParamDialog({riNZOKCodeRange, riProducer, riLastHalfMonth, riSort, riSupplier, riOwn})
    {
        Caption = "Опис на продадените лекарствени средства";
        SettingsName = "SoldFundMedicines";
        NotRemembered = {"BySticker"};
        SortFields = {{"NZOK_CODE;ARTICLE_NAME", "По НЗОК код"},
                      {"ARTICLE_NAME", "По наименование на стоката"},
                      {"SUPPLIER_NAME;ARTICLE_NAME", "По наименование на доставчиците"},
                      {"PRODUCER_NAME;ARTICLE_NAME", "По производител"}};
    }

    void InitForm() override
    {
        TRptCommonParamDialog::InitForm();
        FRemembered = PrescriptionType.Entered() == fkFree ? Whole : Range();
    }

    // A range that is only left over from other medicines would hide life-saving ones. One that was typed for
    // them stays.
    void CheckForm() override
    {
        TRptCommonParamDialog::CheckForm();
        if (PrescriptionType.Entered() != fkFree || FRemembered == Whole || FRemembered != Range())
            return;
        ShowInfo("Избрали сте тип рецепта - \"Животоспасяващи и животоподдържащи\".\r\n"
                 "Началното и крайно лекарство ще бъдат променени автоматично!");
        for (const char* End : {"edStartArticle", "edEndArticle"})
            GetForm()->findChild<TDVEdit*>(End)->OnValueChanged({}, {});
    }

private:
    using TRange = std::pair<int, int>;
    TRange Range() const
    {
        const TReportChoices Shown = Entered();
        return {Shown.StartArticle.ArticleID, Shown.EndArticle.ArticleID};
    }

    static constexpr TRange Whole{All, All};
    TRange FRemembered = Whole;
};

QString StickerOf(TTransaction& Transaction, int SupplierID)
{
    return FirstRow(Transaction, "SELECT STICKER FROM SUPPLIER WHERE ID = :ID", {{"ID", SupplierID}})
        .value(0)
        .toString();
}

template <typename TDialog>
class TSoldMedicinesReport : public TAskingReport<TDialog> {
protected:
    static QSet<int> Articles(TTransaction& Transaction, const TDialog& P)
    {
        TChosenMedicines Chosen(P);
        Chosen.AddKind(P.PrescriptionType, P.StartDate);
        Chosen.Condition += Only("(SELECT PRODUCER_ID FROM ARTICLE WHERE ID = AN.ID)", P.ProducerID);
        return MedicineIDs(Transaction, Chosen);
    }

    void AddSold(const QString& Pipeline, const TSoldBySupplier& Sold, const QString& OrderBy)
    {
        TTransaction& T = this->Transaction();
        const auto Suppliers = NamesByID(T, "SUPPLIER"), Producers = NamesByID(T, "PRODUCER");
        QHash<int, int> ProducerOf;
        ForEachRow(T, "SELECT A.ID, A.PRODUCER_ID FROM ARTICLE A JOIN ARTICLE_NZOK N ON N.ID = A.ID", {},
                   [&](const TStatement& Row) { ProducerOf[Row.Value(0).toInt()] = Row.Value(1).toInt(); });
        using enum TFieldType;
        auto Rows =
            std::make_unique<TMemTable>(TFieldDefs{{"NZOK_CODE", String},
                                                   {"ARTICLE_NAME", String},
                                                   {"PRODUCER_NAME", String},
                                                   {"SUPPLIER_NAME", String},
                                                   {"SUPPLIER_STICKER", String},
                                                   {"SUM_GIVEN_QUANTITY_OPAK", Float},
                                                   {"SUM_SALE_PRICE", TFieldType::Currency},
                                                   {"SUM_REIMBURSATION_PRICE", TFieldType::Currency}});
        Rows->Open();
        for (const auto& [Key, Of] : Sold.Rows)
            Rows->AppendRow({Of.Line->NZOKCode, Of.Line->ArticleName,
                             Producers.value(ProducerOf.value(Key.first)), Suppliers.value(Key.second.ID),
                             Key.second.Sticker, double(Of.Units) / Of.Line->PackUnits, Of.Paid, Of.Fund});
        Rows->SortBy(OrderBy);
        Rows->First();
        this->AddRows(Pipeline, std::move(Rows));
    }
};

class TOpisNaProdadeniteLekarstvaNZOKReportData : public TSoldMedicinesReport<TArticlePeriodParamDialog> {
    void Prepare(const TArticlePeriodParamDialog& P) override
    {
        const QString Sticker = P.BySticker ? StickerOf(Transaction(), P.SupplierID) : QString();
        const TFundClaim Claim = ReadClaim(Transaction(), P.StartDate, P.EndDate);
        const TSoldBySupplier Sold(Claim, Articles(Transaction(), P), [&](const TSupplierOfLots& Supplier) {
            return P.SupplierID == P.All ||
                   (P.BySticker ? Supplier.Sticker == Sticker : Supplier.ID == P.SupplierID);
        });
        AddSold("DBOpisNaProdadeniteLekarstvaNZOK", Sold, P.SortExpression);

        Currency Paid, Fund;
        for (const auto& [Key, Of] : Sold.Rows) {
            Paid += Of.Paid;
            Fund += Of.Fund;
        }
        const auto IsFree = [](const TFundClaim::TPrescription& Prescription) {
            return std::ranges::any_of(Prescription.Lines,
                                       [](auto& Line) { return Line.UnitPrice < Currency(0.001); });
        };
        const int Free = static_cast<int>(std::ranges::count_if(Claim.Prescriptions(), IsFree));
        AddValues({{"SaleTotal", Paid},
                   {"SaleTotalText", AmountInWords(Paid)},
                   {"ReimburastionTotal", Fund},
                   {"ReimbursationTotalText", AmountInWords(Fund)},
                   {"NumberOfFreePrescriptions", Free}});
    }
};

struct TPacksByStickerDialog : TRptCommonParamDialog {
    PARAMETER(int, PrescriptionType, "Тип рецепта:", fkAll,
              FundKindItems({fkPlain, fkFundsProtocol, fkSpecialistsProtocol, fkFree, fkGroup1A, fkGroup1B,
                             fkGroup1C}));

    TPacksByStickerDialog()
        : TRptCommonParamDialog({riProducer, riLastHalfMonth, riSort, riOwn, Forgotten(riSuppliers)})
    {
        Caption = "Отпуснати опаковки л-ва от списъка на НЗОК по код на ТЕ";
        SettingsName = "FundPacksBySticker";
        SortFields = {{"SUPPLIER_STICKER;NZOK_CODE", "По стикери азбучно"},
                      {"NZOK_CODE;SUPPLIER_STICKER", "По НЗОК код"},
                      {"SUM_GIVEN_QUANTITY_OPAK", "По количество продадени опаковки"}};
    }
};

class TOtpusnatiOpakowkiLekarstvaNZOKotTEReportData : public TSoldMedicinesReport<TPacksByStickerDialog> {
    void Prepare(const TPacksByStickerDialog& P) override
    {
        QSet<QString> Stickers;
        for (const int ID : P.SupplierIDs)
            Stickers.insert(StickerOf(Transaction(), ID));
        const TFundClaim Claim = ReadClaim(Transaction(), P.StartDate, P.EndDate);
        AddSold("DBOtpusnatiOpakowkiLekarstvaNZOKotTE",
                TSoldBySupplier(Claim, Articles(Transaction(), P),
                                [&](const TSupplierOfLots& Supplier) {
                                    return Stickers.isEmpty() || Stickers.contains(Supplier.Sticker);
                                }),
                P.SortExpression);
    }
};

} // namespace

void RegisterFundSales()
{
    RegisterAskingReport<TOpisNaProdadeniteLekarstvaNZOKReportData>("Опис на продадените лекарства - НЗОК");
    RegisterAskingReport<TOtpusnatiOpakowkiLekarstvaNZOKotTEReportData>(
        "Отпуснати опаковки лекарства от списъка на НЗОК по код на ТЕ");
}
