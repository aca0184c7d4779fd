#include "Src/orders/distributor/KeptOrder.h"

#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"
#include "Platform/files/Files.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/orders/distributor/SplitOrders.h"
#include "Src/orders/lines/Catalogue.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QDir>

#include <algorithm>

namespace {

QVariant OrNull(int ID)
{
    return ID > 0 ? QVariant(ID) : QVariant();
}

// The distributor's codes are numbers, and stored as such. Other suppliers' codes also have letters, and
// zeros in front.
QVariant CodeOrNull(const QString& Code)
{
    const int Number = Code.toInt();
    if (Number > 0 && QString::number(Number) == Code)
        return Number;
    return Code.isEmpty() ? QVariant() : QVariant(Code);
}

void WriteKeptLine(TDVBinWriter& To, const TOrderLine& Line)
{
    const TOrderedArticle& Article = Line.Article;
    const TOffer& Offer = Line.Offer;
    const TPromotionStep* Step = Offer.ShownStepFor(Line.Ordered);
    To.WriteVariant(CodeOrNull(Offer.Code));
    To.WriteVariant(Offer.ShownCode());
    To.WriteVariant(OrNull(Article.ID));
    for (const QString& Text : {Article.Name, Offer.Name, Article.NZOKCode, Article.NZOKCode, Offer.NZOKCode})
        To.WriteString(Text);
    To.WriteInteger(Line.Ordered);
    To.WriteFloat(Article.Sold);
    To.WriteInteger(qRound(Article.MinReserve.value_or(0)));
    To.WriteInteger(qRound(Article.MaxReserve.value_or(0)));
    To.WriteFloat(Article.Left);
    To.WriteString(Article.Measure);
    To.WriteFloat(Line.Price().value_or(0).ToDouble());
    To.WriteFloat(Line.Total().value_or(0).ToDouble());
    To.WriteFloat(Offer.Discount);
    To.WriteFloat(Step ? Step->Discount : 0);
    To.WriteFloat(Step ? Step->From : 0);
    To.WriteInteger(Step ? Step->FreePacks : 0);
    To.WriteString(Article.Generica);
    To.WriteString(Article.Strength);
    To.WriteDate(Offer.Expiry);
    To.WriteString(Article.Shelf);
    To.WriteString(Article.Info.isEmpty() ? "F" : "T");
    To.WriteString(Article.Info);
    To.WriteInteger(Line.Action > 0 ? Line.Action : -1);
    To.WriteInteger(Line.TargetAction > 0 ? Line.TargetAction : -1);
    To.WriteInteger(Offer.OnlyByPhone);
    To.WriteString(Offer.IsZemmy ? "T" : "F");
}

std::unique_ptr<TOrderLine> ReadKeptLine(TDVBinReader& From)
{
    auto Line = std::make_unique<TOrderLine>();
    TOrderedArticle& Article = Line->Article;
    TOffer& Offer = Line->Offer;
    Offer.Code = From.ReadVariant().toString();
    From.ReadVariant();
    Article.ID = From.ReadVariant().toInt();
    QString Shown;
    for (QString* Text : {&Article.Name, &Offer.Name, &Article.NZOKCode, &Shown, &Offer.NZOKCode})
        *Text = From.ReadString();
    Line->Ordered = From.ReadInteger();
    Article.Sold = From.ReadFloat();
    const int Least = From.ReadInteger(), Most = From.ReadInteger();
    if (Article.ID > 0 && Least > 0)
        Article.MinReserve = Least;
    if (Article.ID > 0 && Most > 0)
        Article.MaxReserve = Most;
    Article.Left = From.ReadFloat();
    Article.Measure = From.ReadString();
    if (const double Price = From.ReadFloat(); Price > 0)
        Offer.Price = Currency(Price);
    From.ReadFloat();
    Offer.Discount = From.ReadFloat();
    From.ReadFloat();
    From.ReadFloat();
    From.ReadInteger();
    Article.Generica = From.ReadString();
    Article.Strength = From.ReadString();
    Offer.Expiry = From.ReadDate().date();
    Article.Shelf = From.ReadString();
    From.ReadString();
    Article.Info = From.ReadString();
    Line->Action = qMax(0, From.ReadInteger());
    Line->TargetAction = qMax(0, From.ReadInteger());
    Offer.OnlyByPhone = From.ReadInteger() > 0;
    Offer.IsZemmy = From.ReadString() == "T";
    return Line;
}

// Renews offers and articles of the lines. Goods that are gone keep what the file has of them.
void RenewLines(const TInternetOrder& Order, TOrderLines& Lines)
{
    QStringList Codes;
    QList<int> IDs;
    for (const TOrderLine& Line : Lines) {
        Codes += Line.Offer.Code;
        IDs += Line.Article.ID;
    }
    Codes.removeAll("");
    const auto Offers = OpenCatalogue(Order.SupplierID, Order.Params.Store)->Find(EBy::Code, Codes);
    const auto Articles = ReadArticles(Order.Params, IDs);
    for (TOrderLine& Line : Lines) {
        if (const auto Offer = std::ranges::find(Offers, Line.Offer.Code, &TOffer::Code);
            Offer != Offers.end())
            Line.Offer = *Offer;
        if (const auto Article = std::ranges::find(Articles, Line.Article.ID, &TOrderedArticle::ID);
            Article != Articles.end())
            Line.Article = *Article;
    }
}

} // namespace

QString KeptOrderFile(const QString& WindowName)
{
    return QDir(AppOptions->BackupFolder()).filePath(WindowName + ".dat");
}

void KeepOrder(const TInternetOrder& Order, const QString& FileName)
{
    if (std::ranges::all_of(Order.Orders, [](const auto& Lines) { return Lines->Count() == 0; })) {
        QFile::remove(FileName);
        return;
    }
    QDir().mkpath(QFileInfo(FileName).path());
    const TOrderParams& Params = Order.Params;
    const TOrderPeriod Rebate = Order.DueRebate.value_or(TOrderPeriod());
    WriteFile(FileName, [&](QIODevice& File) {
        TDVBinWriter To(&File);
        To.WriteBoolean(Params.WithDeliveriesOnly);
        To.WriteInteger(Params.Demand);
        To.WriteDate(Params.Period.From);
        To.WriteDate(Params.Period.To);
        To.WriteInteger(StoreID(Params.Store));
        To.WriteInteger(Order.SupplierID);
        To.WriteInteger(Order.PaymentAfterDays);
        To.WriteString(Order.SpecialFormNo);
        To.WriteBoolean(Order.Delivery.has_value());
        To.WriteDate(Order.Delivery.value_or(QDateTime()).date());
        To.WriteDate(Order.Delivery.value_or(QDateTime()));
        To.WriteInteger(Params.Groups.value(0, TArticleConditions::AllGroups));
        To.WriteBoolean(Order.DueRebate.has_value());
        To.WriteDate(Rebate.From);
        To.WriteDate(Rebate.To);
        To.WriteBoolean(GeneralOptions->SplitAutoOrder());
        To.WriteInteger(GeneralOptions->AutoOrderSplitQuantity());
        To.WriteFloat(GeneralOptions->AutoOrderSplitAmount());
        To.WriteInteger(static_cast<int>(Order.Orders.size()));
        for (const auto& Lines : Order.Orders) {
            To.WriteInteger(Lines->Count());
            for (const TOrderLine& Line : *Lines)
                WriteKeptLine(To, Line);
        }
        To.WriteString(Order.UnderWay);
        To.WriteString(Order.SentTo);
    });
}

void ReadKeptOrder(const QString& FileName, TInternetOrder& Order)
{
    QBuffer Bytes;
    Bytes.setData(ReadFile(FileName));
    Bytes.open(QIODevice::ReadOnly);
    TDVBinReader From(&Bytes);
    TInternetOrder Kept;
    TOrderParams& Params = Kept.Params;
    Params.WithDeliveriesOnly = From.ReadBoolean();
    Params.Demand = static_cast<EDemand>(std::clamp(From.ReadInteger(), int(edByHand), int(edRefusals)));
    Params.Period.From = From.ReadDate();
    Params.Period.To = From.ReadDate();
    Params.Store = From.ReadInteger() == StoreID(dkNZOK) ? dkNZOK : dkFreeSale;
    Kept.SupplierID = From.ReadInteger();
    Kept.PaymentAfterDays = From.ReadInteger();
    Kept.SpecialFormNo = From.ReadString();
    const bool HasDelivery = From.ReadBoolean();
    From.ReadDate();
    const QDateTime Delivery = From.ReadDate();
    if (HasDelivery)
        Kept.Delivery = Delivery;
    if (const int Group = From.ReadInteger(); Group != TArticleConditions::AllGroups)
        Params.Groups = {Group};
    const bool HasRebate = From.ReadBoolean();
    const TOrderPeriod Rebate{From.ReadDate(), From.ReadDate()};
    if (HasRebate)
        Kept.DueRebate = Rebate;
    From.ReadBoolean(); // these three are limits of an order, which now come from the settings
    From.ReadInteger();
    From.ReadFloat();
    for (int At = 0, Orders = From.ReadInteger(); At < Orders; ++At) {
        if (At > 0)
            Kept.Orders.push_back(std::make_unique<TOrderLines>());
        for (int Left = From.ReadInteger(); Left > 0; --Left)
            Kept.Orders.back()->Add(ReadKeptLine(From));
    }
    Kept.UnderWay = From.ReadString();
    if (!Bytes.atEnd()) // older files don't have it
        Kept.SentTo = From.ReadString();
    Kept.Keep = Order.Keep;
    for (const auto& Lines : Kept.Orders)
        RenewLines(Kept, *Lines);
    RemoveEmptyOrders(Kept); // these were sent while others waited
    Order = std::move(Kept);
}
