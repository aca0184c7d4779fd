// Adding lines, wherever they come from.
#include "Src/orders/window/OrderWindow.h"

#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/orders/files/TransferList.h"

#include <QHash>

#include <ranges>

namespace {

const char AlreadyOrdered[] = "Стоката вече е заявена!\r\nПроменете количеството на вече заявената стока.";

// The answer that the settings hold in place of the question.
int StoredAnswer()
{
    const QList<int> Answers{mrYes, mrNo, mrCancel};
    return Answers.value(AppOptions->DelOrderAddMultipleArticleDeniedDefActionAsInt(), mrCancel);
}

// The answer for goods that are handed over. When the user
// chooses articles one by one, he changes the quantity himself.
int AnswerForHandedOver()
{
    return AppOptions->DeliveryOrderArticleInsertMode() == 0 ? mrCancel : StoredAnswer();
}

QString TellRepeated(int Answer, int Ordered)
{
    const QString What = Answer == mrYes ? "Количеството (%1) е добавено към него."
                         : Answer == mrNo ? "Количеството ѝ е заменено с %1."
                                          : "Променете количеството ѝ.";
    return "вече е заявена. " + (Answer == mrCancel ? What : What.arg(Ordered));
}

} // namespace

std::vector<TOrderLine> TOrderWindow::Read(const std::vector<TWanted>& Wanted) const
{
    QStringList Codes, FundCodes, IDs;
    for (const TWanted& Each : Wanted)
        if (!Each.Code.isEmpty())
            Codes += Each.Code;
        else if (!Each.NZOKCode.isEmpty())
            FundCodes += Each.NZOKCode;
        else
            IDs += QString::number(Each.ArticleID);
    QHash<QString, TOffer> ByCode, ByFundCode;
    QHash<int, TOffer> ByArticle;
    if (FCatalogue) {
        for (TOffer& Offer : FCatalogue->Find(EBy::Code, Codes))
            if (!ByCode.contains(Offer.Code))
                ByCode.insert(Offer.Code, Offer);
        for (TOffer& Offer : FCatalogue->Find(EBy::NZOKCode, FundCodes))
            if (!ByFundCode.contains(Offer.NZOKCode))
                ByFundCode.insert(Offer.NZOKCode, Offer);
        for (TOffer& Offer : FCatalogue->Find(EBy::Article, IDs))
            if (!ByArticle.contains(Offer.ArticleID))
                ByArticle.insert(Offer.ArticleID, Offer);
    }

    std::vector<TOrderLine> Lines;
    QList<int> Articles;
    for (const TWanted& Each : Wanted) {
        TOrderLine Line;
        Line.Offer = !Each.Code.isEmpty()       ? ByCode.value(Each.Code)
                     : !Each.NZOKCode.isEmpty() ? ByFundCode.value(Each.NZOKCode)
                                                : ByArticle.value(Each.ArticleID);
        Line.Article.ID = Each.ArticleID > 0 ? Each.ArticleID : Line.Offer.ArticleID;
        Line.Ordered = Each.Quantity;
        Line.TargetAction = Each.TargetAction;
        Articles += Line.Article.ID;
        Lines.push_back(std::move(Line));
    }
    QHash<int, TOrderedArticle> Known;
    for (TOrderedArticle& Article : ReadArticles(FParams, Articles))
        Known.insert(Article.ID, Article);
    for (TOrderLine& Line : Lines)
        Line.Article = Known.value(Line.Article.ID);
    return Lines;
}

QString TOrderWindow::Refusal(const TOrderLine& Line) const
{
    if (Line.Article.ID == 0 && Line.Offer.Code.isEmpty())
        return "не е намерена в номенклатурата.";
    if (Line.Article.IsBlocked)
        return "е блокирана за заявки и доставки.";
    if (Line.Ordered < 1 || Line.Ordered > MaxOrdered)
        return QString("не може да се поръча в количество %1.").arg(Line.Ordered);
    return {};
}

int TOrderWindow::AskAboutRepeated(const TOrderLine& Line) const
{
    if (AppOptions->DontShowDelOrderAddMultipleArticleConfirmMessages())
        return StoredAnswer();
    return ConfirmYesNoCancel(
        "Стоката \"" + Line.Name() +
        "\" вече е заявена, желаете ли да добавите желаното кол. към вече съществуващото в заявката?\r"
        "Изберете \"Да\", за да добавите кол., \"Не\" - да замените вече заявеното кол. и \"Откажи\" - без "
        "промяна по съответната позиция.");
}

QStringList TOrderWindow::Add(const std::vector<TWanted>& Wanted, ERepeated Repeated,
                              std::vector<TWanted>* NotTaken)
{
    const auto Leave = [&](const TWanted& Asked) {
        if (NotTaken)
            NotTaken->push_back(Asked);
    };
    const auto NameOf = [](const TOrderLine& Line, const TWanted& Asked) {
        return !Line.Name().isEmpty()
                   ? '"' + Line.Name() + '"'
                   : "с код " + (Asked.Code.isEmpty() ? QString::number(Asked.ArticleID) : Asked.Code);
    };
    QStringList Told;
    std::vector<TOrderLine> New = Read(Wanted);
    while (Repeated == ERepeated::Clear && Lines().Count() > 0) {
        const auto Gone = Lines().Take(Lines().Count() - 1);
        for (const auto& AddOn : FAddOns)
            AddOn->LineDeleted(*Gone);
    }
    const TOrderLine* First = nullptr;
    std::vector<TOrderLine*> Added;
    std::vector<std::pair<TOrderLine*, int>> Changed;
    for (size_t At = 0; At < New.size(); ++At) {
        TOrderLine& Line = New[At];
        const QString Stock = "Стоката " + NameOf(Line, Wanted[At]) + ' ';
        if (const QString Why = Refusal(Line); !Why.isEmpty()) {
            Told += Stock + Why;
            Leave(Wanted[At]);
            continue;
        }
        TOrderLine* There = Line.Offer.Code.isEmpty() ? Lines().FindArticle(Line.Article.ID)
                                                      : Lines().FindCode(Line.Offer.Code);
        if (!There) {
            for (const auto& AddOn : FAddOns)
                AddOn->BeforeAdd(Line);
            There = &Lines().Add(std::make_unique<TOrderLine>(std::move(Line)));
            Added.push_back(There);
        } else if (Repeated == ERepeated::Refuse) {
            Told += New.size() == 1 ? QString(AlreadyOrdered) : Stock + TellRepeated(mrCancel, 0);
            Leave(Wanted[At]);
        } else {
            const int Answer = Repeated == ERepeated::Ask      ? AskAboutRepeated(*There)
                               : Repeated == ERepeated::Stored ? AnswerForHandedOver()
                                                               : mrYes;
            Changed.emplace_back(There, There->Ordered);
            const int Sum = (Answer == mrYes ? There->Ordered : 0) + Line.Ordered;
            if (Answer == mrYes || Answer == mrNo)
                There->Ordered = qMin(Sum, MaxOrdered);
            else
                Leave(Wanted[At]);
            if (Repeated != ERepeated::Ask)
                Told += Stock + TellRepeated(Answer, Line.Ordered);
        }
        if (!First)
            First = There;
        for (const auto& AddOn : FAddOns)
            AddOn->LineChanged(*There);
    }
    try {
        Keep();
    } catch (const EError&) {
        if (NotTaken) { // otherwise the lines stay here, and the next attempt to keep them tells the reason
            for (const auto& [Line, Ordered] : Changed | std::views::reverse) // an article may come twice
                Line->Ordered = Ordered;
            TakeBack(Added);
            FView.Refresh();
            throw;
        }
    }
    for (const auto& AddOn : FAddOns)
        if (!Added.empty())
            AddOn->LinesAdded(Added);
    FillPeriods();
    FView.Refresh();
    if (First)
        GoTo(*First);
    return Told;
}

void TOrderWindow::acAddExecute()
{
    const std::vector<TWanted> Wanted = Choose();
    const bool IsSingle = AppOptions->DeliveryOrderArticleInsertMode() == 0;
    if (!Wanted.empty())
        TellRefused("Стоки, които не бяха добавени",
                    Add(Wanted, IsSingle ? ERepeated::Refuse : ERepeated::Ask));
}

void TOrderWindow::acTransferToOrderExecute()
{
    FView.CheckBrowse(); // a barcode in the quantity must not be parked
    const TOrderLine& Line = *CurrentLine();
    if (ParkedQuantity(Line.Article.ID) > 0 &&
        !Confirm("Стоката вече присъства в списъка! Желаете ли новото количество да бъде добавено?"))
        return;
    Park(Line.Article.ID, Line.Wanted());
    acDelete->Execute();
}

// Goods that are refused stay in the list.
void TOrderWindow::acLoadFromTransferOrderArticlesListExecute()
{
    const bool Clear = Confirm("Желаете ли списъка да бъде изтрит след прехвърлянето?");
    QStringList Refused;
    const std::vector<TWanted> Parked = ReadTransferList(Refused);
    std::vector<TWanted> Left;
    Refused += Add(Parked, ERepeated::Refuse, &Left);
    if (Clear)
        WriteTransferList(Left);
    TellRefused("Грешки при прехвърлянето на стоки от списъка", Refused);
}

bool TOrderWindow::OpenScanned(const QString& Code)
{
    const int ID = FindArticleIDByText(Code);
    if (ID < 1)
        ShowError("Търсеното от вас лекарство не бе намерено!");
    else if (const TOrderLine* There = Lines().FindArticle(ID))
        GoTo(*There);
    else
        TellRefused({}, Add({{.ArticleID = ID}}, ERepeated::Refuse));
    return true;
}
