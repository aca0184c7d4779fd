#include "Src/add-ons/CardsAddOn.h"

#include "Platform/forms/Form.h"
#include "Src/add-ons/CardBarcodeForm.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/counter/closing/SaleNZOKNoForm.h"
#include "Src/counter/document/SaleDocument.h"
#include "Src/partners/cards/CardService.h"
#include "Src/partners/cards/ProductList.h"
#include "Src/partners/cards/ProgrammeDetails.h"
#include "Src/shared-ui/messages/PopupMessage.h"

#include <QScopedValueRollback>

namespace {

// How the makers' programmes work in a kind of sale.
struct TCardRules {
    bool TakesMerz = false;
    bool IsBlank = false;        // its terms depend on the quantity, and a limit of 0 is none
    bool EveryLineWhole = false; // a sale with a card breaks no pack, not even on lines without the card
    const char* Document;        // what a message calls the sale
};

std::optional<TCardRules> RulesOf(ESaleKind Kind)
{
    switch (Kind) {
    case ESaleKind::Retail:
    case ESaleKind::Wholesale:
        return TCardRules{.TakesMerz = true, .EveryLineWhole = true, .Document = "продажбата"};
    case ESaleKind::Veteran:
        return TCardRules{.Document = "продажбата"};
    case ESaleKind::Drug:
        return TCardRules{.IsBlank = true, .EveryLineWhole = true, .Document = "рецепта"};
    case ESaleKind::Prescription:
        return TCardRules{.IsBlank = true, .Document = "рецепта"};
    case ESaleKind::TextMode:
        break;
    }
    return {};
}

int PacksOf(const TSaleLine& Line)
{
    return std::max(1, Line.DistributedQuantity() / Line.AtomicFactor());
}

// One programme in one sale.
struct TSaleCard {
    TCardProgramme Programme;
    bool IsSilent = false; // its service hasn't answered, and isn't asked until a card is entered anew
    bool IsEntered = false;
    bool IsReported = false;
    std::vector<TCardOrder::TItem> Told = {}; // what its programme knows of the sale
    QPointer<TPopupFrm> Note = {};
    QString NoteText = {};
    QString UnlinkedProducts = {}; // a note about them for the time after the sale

    const TProgrammeDetails& Details() const { return DetailsOf(Programme); }
    QString Failure(const QString& What, const EError& Error) const
    {
        return "Грешка при валидиране на " + What + " \"" + Details().Name + "\"\r\n" + Error.Message();
    }
};

class TCardsAddOn : public TSaleAddOn {
public:
    TCardsAddOn(TSaleHost& Host, const TCardRules& Rules) : FHost(Host), FRules(Rules)
    {
        Offer(cpPfizer, "acPfizerCard", "Карта \"Pfizer\"", "Ctrl+F11");
        if (Rules.TakesMerz)
            Offer(cpMerz, "acMerzRedCard", "Merz - Red Card", "");
    }
    ~TCardsAddOn() override { CloseNotes(); }

    bool ServesAny() const { return !FCards.empty(); }

    void Shown() override
    {
        for (TSaleCard& Card : FCards) {
            if (!Sale().IsCreatedNew)
                Card.Told = ItemsOf(Card);
            ShowNote(Card);
        }
    }

    void Changed() override
    {
        for (TSaleCard& Card : FCards)
            if (Card.Note && Card.NoteText != Describe(Card))
                ShowNote(Card);
    }

    void ArticleSet(TSaleLine& Line, const QString&) override
    {
        if (FRules.IsBlank || Line.Card.Programme == cpNone) // a line taken back for a change has its terms
            RenewTerms(Line);
    }

    bool AcceptLine(TSaleLine& Line) override
    {
        if (FRules.IsBlank)
            RenewTerms(Line);
        else if (TSaleCard* Card = CardOf(Line))
            return AcceptQuantity(Line, *Card);
        return true;
    }

    bool Check() override
    {
        for (const TSaleCard& Card : FCards)
            if (Sale().HasCardItems(Card.Programme)) {
                if (!ConfirmSuppliers(Card))
                    return false;
                CheckQuantities(Card);
                UseItsMethod();
            }
        return true;
    }

    bool BeforeSave() override
    {
        for (const TSaleCard& Card : FCards) {
            if (ItemsOf(Card) == Card.Told) // asked again, the programme would count the packs twice
                continue;
            if (Card.IsReported)
                throw EError("Продажбата вече е съобщена на \"" + Card.Details().Name +
                             "\" и не може да се променя. Затворете я без запис на промените.");
            SendOrder(Card, 0);
        }
        return true;
    }

    bool AfterReceipt() override
    {
        for (TSaleCard& Card : FCards)
            if (Sale().HasCardItems(Card.Programme) && (Sale().IsCreatedNew || Card.IsEntered) &&
                !std::exchange(Card.IsReported, true)) {
                Card.Told = ItemsOf(Card);
                Guarded([&] { ReportSale(Card); });
            }
        return true;
    }

    void Completed() override
    {
        CloseNotes();
        QStringList Lines;
        for (const TSaleCard& Card : FCards)
            if (!Card.UnlinkedProducts.isEmpty())
                Lines += Card.UnlinkedProducts;
        if (!Lines.isEmpty())
            TSaleNZOKNoForm().ShowLines("Клиентски карти", Lines);
    }

private:
    TSaleDocument& Sale() const { return FHost.Document(); }

    void Offer(TCardProgramme Programme, const char* Name, const char* Caption, const char* Shortcut)
    {
        if (!HasContract(Programme))
            return;
        const size_t At = FCards.size();
        FCards.push_back({Programme});
        auto* Action = new TAction(
            Name, Caption, Shortcut, [this, At] { EnterCard(FCards[At]); }, &FHost.Window());
        Action->OnUpdate = [this, Action] { Action->setEnabled(FHost.IsEditable()); };
        FHost.Offer(EOfferPlace::Buttons, Action);
    }

    void EnterCard(TSaleCard& Card)
    {
        const QString& Name = Card.Details().Name;
        if (!FRules.IsBlank)
            FHost.FocusField("Items");
        if (!Sale().CustomerCard(Card.Programme).isEmpty()) {
            if (!ConfirmWithCare("За продажбата вече са указани данни за клиентска карта от \"" + Name +
                                 "\"!\r\nЖелаете ли да бъдат изтрити и евентуално заменени с нови?"))
                return;
            SetCard(Card, {});
        }
        TCardBarcodeForm Entry(Card.Programme, &FHost.Window());
        if (Entry.ShowModal() != mrOk || Entry.edCardBarcode->text().trimmed().isEmpty())
            return;
        const QString Number = Entry.edCardBarcode->text().trimmed();
        try {
            TCardService(Card.Programme).CheckCard(Number);
        } catch (const EAbort&) {
            throw;
        } catch (const EError& Error) {
            throw EError(Card.Failure("карта", Error));
        }
        Guarded([&] {
            if (const int Unlinked = UpdateProductsAtCounter(Card.Programme))
                Card.UnlinkedProducts = UnlinkedProductsNote(Card.Programme, Unlinked);
        });
        SetCard(Card, Number);
    }

    void SetCard(TSaleCard& Card, const QString& Number)
    {
        Sale().SetCustomerCard(Card.Programme, Number);
        Card.IsSilent = false;
        Card.IsEntered = !Number.isEmpty();
        Card.Told.clear();
        const auto Shown = qScopeGuard([&] {
            Guarded([&] { FHost.Refresh(); });
            ShowNote(Card);
        });
        if (Card.IsEntered && Sale().DiscountMethod() != dmMathematical) {
            ShowWarning(
                QString("Методът за формиране на ТО ще бъде променен на математически в рамките на %1!")
                    .arg(FRules.Document));
            UseItsMethod();
        }
        for (TSaleLine* Line : Sale().Lines())
            if (Line->Card.Programme == cpNone || Line->IsCardItem(Card.Programme))
                RenewTerms(*Line);
        if (TSaleLine* Working = FHost.WorkingLine()) { // may be the copy of a line
            for (const TSaleLine* Line : Sale().Lines())
                if (Line->Article.ID() == Working->Article.ID())
                    return TakeTerms(*Working, Line->Card);
            RenewTerms(*Working);
        }
    }

    // Only the mathematical method tells what a card took off. The customer pays the same.
    void UseItsMethod()
    {
        if (Sale().DiscountMethod() != dmMathematical)
            Sale().ChangeDiscountMethod(dmMathematical);
    }

    // A line belongs to the first programme that grants it anything.
    void RenewTerms(TSaleLine& Line)
    {
        TCardTerms Terms;
        for (TSaleCard& Card : FCards)
            if (Terms.Programme == cpNone)
                Terms = AskTerms(Card, Line, FRules.IsBlank ? PacksOf(Line) : 1);
        TakeTerms(Line, Terms);
    }

    static void TakeTerms(TSaleLine& Line, const TCardTerms& Terms)
    {
        if (Terms != Line.Card)
            Line.SetCard(Terms);
    }

    // No terms where the card doesn't cover the article. Without an answer the line keeps the terms it has.
    TCardTerms AskTerms(TSaleCard& Card, const TSaleLine& Line, int Packs)
    {
        const QString Number = Sale().CustomerCard(Card.Programme);
        const TCardTerms Known = Line.IsCardItem(Card.Programme) ? Line.Card : TCardTerms();
        if (Number.isEmpty())
            return {};
        if (Card.IsSilent)
            return Known;
        try {
            return TCardService(Card.Programme)
                .AskTerms(Number, Line.Article.ID(), Packs)
                .value_or(TCardTerms());
        } catch (const ECardRefusal& Refusal) {
            ShowErrorFmt("%s : %s", {Line.Article.CYR_NAME(), Refusal.Message()});
            return {};
        } catch (const EError& Error) {
            Card.IsSilent = true;
            ShowError(
                "Грешка при получаване на данни за продукт!\r\n" + Error.Message() +
                "\r\n\r\nСтоките се добавят без отстъпка по картата. За нов опит въведете картата отново.");
            return Known;
        }
    }

    TSaleCard* CardOf(const TSaleLine& Line)
    {
        const auto Card = std::ranges::find(FCards, Line.Card.Programme, &TSaleCard::Programme);
        return Card == FCards.end() ? nullptr : &*Card;
    }

    bool AcceptQuantity(TSaleLine& Line, TSaleCard& Card)
    {
        const TCardTerms Terms = AskTerms(Card, Line, PacksOf(Line));
        if (Terms.Programme == cpNone) {
            Line.SetCard({});
            return true;
        }
        Line.Card.MaxPackQuantity = Terms.MaxPackQuantity;
        if (IsAboveLimit(Line)) {
            ShowError(DescribeLimit(Line, Card));
            return false;
        }
        if (Line.HasPartialPacks()) {
            ShowError("Според условията на \"" + Card.Details().LimitName +
                      "\", отпуснатото количество трябва да бъде само по партиди в цели опаковки!\r\n"
                      "Моля, коригирайте количествата!");
            return false;
        }
        return true;
    }

    bool IsAboveLimit(const TSaleLine& Line) const
    {
        return !Line.IsWithinMaxPackQuantity() && !(FRules.IsBlank && Line.Card.MaxPackQuantity == 0);
    }

    QString DescribeLimit(const TSaleLine& Line, const TSaleCard& Card) const
    {
        const QString& Name = Line.Article.CYR_NAME();
        const int Packs = Line.Card.MaxPackQuantity;
        if (FRules.IsBlank)
            return Format("%s / макс. количество %d опак.", {Name, Packs});
        const QString OnCard =
            Card.Programme == cpMerz ? " по карта " + Sale().MerzCustomerCard() : QString();
        return Format("Надвишавате пределното количество по промоция \"%s\" за продукт %s%s - %d опаковки! ",
                      {Card.Details().LimitName, Name, OnCard, Packs});
    }

    // Suppliers without a company number go to the programme
    // by their names, and may have no part in its promotions.
    bool ConfirmSuppliers(const TSaleCard& Card) const
    {
        QStringList Names;
        for (const TSaleLine* Line : Sale().Lines())
            if (Line->IsCardItem(Card.Programme))
                for (const TLotPart* Part : Line->Parts())
                    Names += FillStringsFromQuery(R"(SELECT SUPPLIER_NAME
                                                     FROM LOT
                                                     WHERE ID = FN_FIRST_LOT(:LOT) AND COALESCE(SUPPLIER_BULSTAT, '') = '')",
                                                  "SUPPLIER_NAME", {{"LOT", Part->DeliveryItemID}});
        Names.removeDuplicates();
        return Names.isEmpty() ||
               Confirm("Доставките към някои от артикулите са от следните доставчици: \r\n" +
                       Names.join("\r\n") + " \r\nбез Булстат. За да участват в промоции към " +
                       Card.Details().Name +
                       " е необходимо доставчиците да имат въведен Булстат!\r\nЖелаете ли да продължите?");
    }

    void CheckQuantities(const TSaleCard& Card) const
    {
        QStringList Broken, Excessive;
        for (const TSaleLine* Line : Sale().Lines()) {
            const bool IsOnCard = Line->IsCardItem(Card.Programme);
            if (IsOnCard && IsAboveLimit(*Line))
                Excessive += DescribeLimit(*Line, Card);
            if ((IsOnCard || FRules.EveryLineWhole) && Line->HasPartialPacks())
                Broken += Line->Article.CYR_NAME() +
                          (FRules.IsBlank
                               ? ""
                               : " : Отпуснатото количество трябва да бъде само по партиди в цели опаковки!");
        }
        const auto Refuse = [&](const QString& OnBlank, const QStringList& Faults) {
            if (!Faults.isEmpty())
                throw EError(FRules.IsBlank
                                 ? OnBlank + ": \r\n" + Faults.join("\r\n") +
                                       "\r\nТова не се позволява според условията на промоцията на \"" +
                                       Card.Details().Name + "\"."
                                 : Faults.join("\r\n"));
        };
        Refuse("Следните продукти са с превишени количества по картата", Excessive);
        Refuse("Следните продукти не са изписани в количество - цели опаковки", Broken);
    }

    std::vector<TCardOrder::TItem> ItemsOf(const TSaleCard& Card) const
    {
        std::vector<TCardOrder::TItem> Items;
        for (const TSaleLine* Line : Sale().Lines())
            if (Line->IsCardItem(Card.Programme))
                for (const TLotPart* Part : Line->Parts()) {
                    const int Packs = Part->GivenQuantity() / Line->AtomicFactor();
                    const TItemRow Row = Part->Row();
                    if (Packs > 0)
                        Items.push_back({Line->Card.ProductCode, Part->DeliveryItemID, Packs,
                                         Row.UnitSalePrice, Row.CardDiscountSum / Packs});
                }
        return Items;
    }

    // With SaleID 0 the programme only tells whether it would take the order.
    void SendOrder(const TSaleCard& Card, int SaleID) const
    {
        const TCardOrder Order{SaleID, ItemsOf(Card)};
        if (Order.Items.empty())
            return;
        try {
            TCardService(Card.Programme).SendOrder(Sale().CustomerCard(Card.Programme), Order);
        } catch (const EAbort&) {
            throw;
        } catch (const EError& Error) {
            const QString WayOut = SaleID ? ""
                                          : "\r\n\r\nОпитайте отново или изтрийте картата от продажбата с "
                                            "бутона за нея, за да я приключите без отстъпката по картата.";
            const QString Text = Card.Failure("поръчка към", Error) + WayOut;
            if (Error.MayBeDone())
                throw EError(Text);
            throw ENotDone(Text);
        }
    }

    // Nobody can report the sale later, so the user may try
    // again here. The programme counts a sale's number once.
    void ReportSale(const TSaleCard& Card) const
    {
        for (bool MayBeKnown = false;;)
            try {
                return SendOrder(Card, Sale().ID());
            } catch (const EAbort&) {
                throw;
            } catch (const EError& Failure) {
                MayBeKnown |= Failure.MayBeDone();
                const QString State = MayBeKnown
                                          ? "Не е сигурно дали програмата е научила за продажбата."
                                          : "Програмата не знае за продажбата, и отстъпката по картата "
                                            "няма да бъде призната.";
                if (!Confirm(Failure.Message() + "\r\n\r\n" + State +
                             " Желаете ли да бъде изпратена отново?"))
                    return;
            }
    }

    QString Describe(const TSaleCard& Card) const
    {
        QString Text = "Клиентска карта No. :\r\n" + Sale().CustomerCard(Card.Programme) + "\r\n";
        for (const TSaleLine* Line : Sale().Lines())
            if (Line->IsCardItem(Card.Programme))
                Text += Format("%s...ТО: %.2f лв. / %.2f %%\r\n",
                               {Line->Article.CYR_NAME().left(25), Line->TotalCardDiscountSum(),
                                Line->TotalCardDiscountPercent()});
        return Text + Format("\r\nОбща ст-ст ТО: %.2f лв.", {Sale().TotalCardDiscountSum(Card.Programme)});
    }

    void ShowNote(TSaleCard& Card)
    {
        delete Card.Note;
        if (Sale().CustomerCard(Card.Programme).isEmpty())
            return;
        Card.NoteText = Describe(Card);
        const QScopedValueRollback Colour(PopupColor, Card.Details().Colour);
        // The note covers the last lines of a grid. A blank is full, so there it stands under the window.
        const TForm& Window = FHost.Window();
        const QRect Place = FRules.IsBlank ? Window.screen()->availableGeometry() : Window.geometry();
        const int Lines = int(Card.NoteText.count('\n')) + (FRules.IsBlank ? 3 : 9);
        Card.Note = ShowPopupMessage(
            Card.NoteText, mtInformation,
            {Place.left(), Place.bottom() - Lines * Window.fontMetrics().lineSpacing(), 400, 0},
            &FHost.Window());
        Card.Note->SetAlphaBlendValue(220);
    }

    void CloseNotes()
    {
        for (TSaleCard& Card : FCards)
            delete Card.Note;
    }

    TSaleHost& FHost;
    const TCardRules FRules;
    std::vector<TSaleCard> FCards;
};

} // namespace

std::unique_ptr<TSaleAddOn> MakeCardsAddOn(TSaleHost& Host)
{
    const std::optional<TCardRules> Rules = RulesOf(Host.Kind());
    if (!Rules)
        return nullptr;
    auto AddOn = std::make_unique<TCardsAddOn>(Host, *Rules);
    return AddOn->ServesAny() ? std::move(AddOn) : nullptr;
}

void NameCardProgrammes(const TTakenBack& What)
{
    const auto Cards = OpenQuery(R"(SELECT FUND_ID, CARD_NUMBER
                                    FROM FUND_SALE F
                                    WHERE ID = :SALE
                                      AND EXISTS (SELECT 1
                                                  FROM SALE_COR_ITEM C
                                                  JOIN FUND_SALE_ITEM I ON I.ID = C.SALE_ITEM_ID
                                                  WHERE C.SALE_COR_ID = :NOTE AND I.FUND_ID = F.FUND_ID))",
                                 {{"SALE", What.SaleID}, {"NOTE", What.CreditNoteID}});
    for (TDataSet& Card = *Cards; !Card.IsEof(); Card.Next())
        AfterCommit([Text = Format("Върнати са стоки, които \"%s\" води за продадени по карта %s.\r\n"
                                   "Уведомете програмата какво е върнато.",
                                   {DetailsOf(TCardProgramme(Card["FUND_ID"].AsInteger())).Name,
                                    Card["CARD_NUMBER"].AsString()})] { ShowWarning(Text); });
}
