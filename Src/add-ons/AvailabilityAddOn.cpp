#include "Src/add-ons/AvailabilityAddOn.h"

#include "Platform/forms/FormPart.h"
#include "Src/core/Messages.h"
#include "Src/counter/document/SaleDocument.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/chain/availability/AvailabilityCheck.h"
#include "Src/WS/chain/availability/CentralStore.h"

#include <QHBoxLayout>
#include <QLabel>

namespace {

// Everybody at the counter may see what the central store has. Asking the other pharmacies needs a right.
bool ShowsCentralStore(const TSaleHost& Host)
{
    return Host.Kind() == ESaleKind::Retail && GeneralOptions->UseCentralAvailableArticlesInfo();
}

class TAvailabilityAddOn : public TSaleAddOn {
public:
    explicit TAvailabilityAddOn(TSaleHost& Host) : FHost(Host)
    {
        Host.AddLineWidget([this](const std::function<TSaleLine*()>& Line) { return NewLineWidget(Line); });
        if (ShowsCentralStore(Host))
            OfferCentralStore(Host);
    }

    void ArticleSet(TSaleLine& Line, const QString&) override
    {
        if (FShowsStore)
            FIsInStore = HasCentralAvailability(Line.Article.ID(), dkFreeSale);
        FKnownArticle = Line.Article.ID();
    }

    void Changed() override
    {
        for (const auto& [Label, LineOf] : FStoreLabels) {
            const TSaleLine* Line = LineOf();
            Label->setVisible(FIsInStore && Line && Line->Article.ID() == FKnownArticle);
        }
    }

private:
    // The button that asks the other pharmacies, and the mark of an article that the central store has.
    QWidget* NewLineWidget(const std::function<TSaleLine*()>& LineOf)
    {
        auto* Row = new QWidget;
        auto* Label = new QLabel("ЦС");
        Label->setStyleSheet("font-weight: bold; color: rgb(0,128,255)");
        Label->setObjectName("lblCentralStore");
        Label->setToolTip("Стоката е налична в Централен склад.");
        Label->hide();
        FStoreLabels.append({Label, LineOf});
        auto* Layout = new QHBoxLayout(Row);
        Layout->setContentsMargins({});
        Layout->setSpacing(2);
        if (MayAskTheChain())
            Layout->addWidget(SideButton(NewCheck(Row, LineOf)));
        Layout->addWidget(Label);
        return Row;
    }

    TAction* NewCheck(QWidget* Row, const std::function<TSaleLine*()>& LineOf)
    {
        auto* Action = new TAction(
            "acCheckAvailability", "", "", [this, At = FChecks.size()] { FChecks[At]->Toggle(); }, Row);
        Row->addAction(Action);
        Action->OnUpdate = [this, Action, LineOf] { Action->setEnabled(ArticleOf(LineOf()).ID >= 0); };
        FChecks.push_back(
            std::make_unique<TAvailabilityCheck>(*Action, [this, LineOf] { return ArticleOf(LineOf()); }));
        return Action;
    }

    // The only button of a window also serves the line that the user stands on.
    TAskedArticle ArticleOf(const TSaleLine* Line) const
    {
        if (!Line && FChecks.size() == 1)
            Line = FHost.CurrentLine();
        return Line && Line->HasArticle() ? TAskedArticle{Line->Article.ID(), Line->Article.CYR_NAME()}
                                          : TAskedArticle();
    }

    void OfferCentralStore(TSaleHost& Host)
    {
        FShowsStore = true;
        FRefresh = new TAction(
            "acCentralAvailableQuantitiesUpdate", "Актуализация на наличности от Централен склад", "",
            [this] {
                RefreshCentralAvailableArticles();
                ShowLastRefresh();
                ShowInfo("Данните са успешно актуализирани!");
            },
            &Host.Window());
        ShowLastRefresh();
        Host.Offer(EOfferPlace::LinesMenu, FRefresh);
    }

    void ShowLastRefresh()
    {
        const QDateTime Last = CentralAvailabilityDate();
        FRefresh->setToolTip(QString("Актуализация на наличности от Централен склад ( %1 )")
                                 .arg(Last.isValid() ? Last.toString("dd.MM.yyyy HH:mm") : "няма"));
    }

    TSaleHost& FHost;
    TAction* FRefresh = nullptr;
    std::vector<std::unique_ptr<TAvailabilityCheck>> FChecks;
    QList<std::pair<QLabel*, std::function<TSaleLine*()>>> FStoreLabels;
    bool FShowsStore = false;
    bool FIsInStore = false;
    int FKnownArticle = -1;
};

} // namespace

std::unique_ptr<TSaleAddOn> MakeAvailabilityAddOn(TSaleHost& Host)
{
    return IsVirelanMode() && Host.Kind() != ESaleKind::TextMode &&
                   (MayAskTheChain() || ShowsCentralStore(Host))
               ? std::make_unique<TAvailabilityAddOn>(Host)
               : nullptr;
}
