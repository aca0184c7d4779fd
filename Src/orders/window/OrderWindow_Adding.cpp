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

// mrYes adds the quantity, mrNo puts it in place of the line's, others change nothing.
int TOrderWindow::AnswerToRepeated(ERepeated Repeated, const TOrderLine& There) const
{
    switch (Repeated) {
    case ERepeated::Ask:
        return AskAboutRepeated(There);
    case ERepeated::Refuse:
        return mrCancel;
    case ERepeated::Stored:
        return AnswerForHandedOver();
    case ERepeated::Add:
    case ERepeated::Clear:
        break;
    }
    return mrYes;
}

// What Add has done so far.
struct TOrderWindow::TAdding {
    const ERepeated Repeated;
    const bool IsSingle;
    std::vector<TWanted>* const NotTaken;
    QStringList Told = {};
    std::vector<TOrderLine*> Added = {};
    std::vector<std::pair<TOrderLine*, int>> Changed = {}; // and how much was ordered before

    void Leave(const TWanted& Asked) const
    {
        if (NotTaken)
            NotTaken->push_back(Asked);
    }
};

// Puts a line into the order, or its quantity into the line that the article has there. Answers the line in
// the order; null when the article is refused.
TOrderLine* TOrderWindow::TakeInto(TAdding& Adding, TOrderLine&& Line, const TWanted& Asked)
{
    const QString Name = !Line.Name().isEmpty()  ? '"' + Line.Name() + '"'
                         : !Asked.Code.isEmpty() ? "с код " + Asked.Code
                                                 : "с код " + QString::number(Asked.ArticleID);
    const QString Stock = "Стоката " + Name + ' ';
    if (const QString Why = Refusal(Line); !Why.isEmpty()) {
        Adding.Told += Stock + Why;
        Adding.Leave(Asked);
        return nullptr;
    }
    TOrderLine* const There =
        Line.Offer.Code.isEmpty() ? Lines().FindArticle(Line.Article.ID) : Lines().FindCode(Line.Offer.Code);
    if (!There) {
        for (const auto& AddOn : FAddOns)
            AddOn->BeforeAdd(Line);
        Adding.Added.push_back(&Lines().Add(std::make_unique<TOrderLine>(std::move(Line))));
        return Adding.Added.back();
    }

    const int Answer = AnswerToRepeated(Adding.Repeated, *There);
    Adding.Changed.emplace_back(There, There->Ordered);
    if (Answer == mrYes || Answer == mrNo)
        There->Ordered = qMin((Answer == mrYes ? There->Ordered : 0) + Line.Ordered, MaxOrdered);
    else
        Adding.Leave(Asked);
    if (Adding.Repeated == ERepeated::Refuse && Adding.IsSingle)
        Adding.Told += AlreadyOrdered;
    else if (Adding.Repeated != ERepeated::Ask)
        Adding.Told += Stock + TellRepeated(Answer, Line.Ordered);
    return There;
}

QStringList TOrderWindow::Add(const std::vector<TWanted>& Wanted, ERepeated Repeated,
                              std::vector<TWanted>* NotTaken)
{
    std::vector<TOrderLine> New = Read(Wanted);
    while (Repeated == ERepeated::Clear && Lines().Count() > 0) {
        const auto Gone = Lines().Take(Lines().Count() - 1);
        for (const auto& AddOn : FAddOns)
            AddOn->LineDeleted(*Gone);
    }
    TAdding Adding{Repeated, New.size() == 1, NotTaken};
    const TOrderLine* First = nullptr;
    for (size_t At = 0; At < New.size(); ++At)
        if (TOrderLine* There = TakeInto(Adding, std::move(New[At]), Wanted[At])) {
            First = First ? First : There;
            for (const auto& AddOn : FAddOns)
                AddOn->LineChanged(*There);
        }
    try {
        Keep();
    } catch (const EError&) {
        if (NotTaken) { // otherwise the lines stay here, and the next attempt to keep them tells the reason
            for (const auto& [Line, Ordered] : Adding.Changed | std::views::reverse) // some come twice
                Line->Ordered = Ordered;
            TakeBack(Adding.Added);
            FView.Refresh();
            throw;
        }
    }
    for (const auto& AddOn : FAddOns)
        if (!Adding.Added.empty())
            AddOn->LinesAdded(Adding.Added);
    FillPeriods();
    FView.Refresh();
    if (First)
        GoTo(*First);
    return Adding.Told;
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
