#include "Src/sale/editor/SaleEditorForm.h"

#include "Src/counter/closing/Placard.h"
#include "Src/counter/people/CustomerPanel.h"
#include "Src/counter/people/DoctorField.h"
#include "Src/counter/people/InvoicePanel.h"
#include "Src/counter/people/PharmacistField.h"
#include "Src/sale/entry/ArticleNotes.h"
#include "Src/sale/entry/EntryRow.h"
#include "Src/shared-ui/forms/TabOrder.h"

#include <QGridLayout>
#include <QScrollArea>
#include <QTabBar>

void TSaleEditorForm::LayOut()
{
    auto* Goods = new QWidget;
    auto* GoodsLines = new QVBoxLayout(Goods);
    GoodsLines->addWidget(FEntry);
    GoodsLines->addWidget(dgrSaleItems, 1);
    GoodsLines->addWidget(FNotes);
    pcSale->addTab(Goods, "Стоки F2");
    pcSale->addTab(MakeCustomerPage(), "Клиент / Фактура F2");
    pcSale->setCurrentIndex(FRules.StartsOnCustomerPage ? CustomerPage : GoodsPage);
    pcSale->setFocusPolicy(Qt::NoFocus);
    pcSale->tabBar()->setFocusPolicy(Qt::NoFocus);
    connect(pcSale, &QTabWidget::currentChanged, this, &TSaleEditorForm::GoToPage);

    auto* Grid = new QGridLayout(this);
    Grid->addWidget(panTop = MakeHeader(), 0, 0);
    Grid->addWidget(pcSale, 1, 0);
    Grid->addLayout(MakeButtons(), 0, 1, 2, 1);
    Grid->addWidget(MakeFooter(), 2, 0, 1, 2);
    Grid->addWidget(lblKeys, 3, 0, 1, 2);
    Grid->setRowStretch(1, 1);
    Grid->setColumnStretch(0, 1);

    for (const QWidget* Part : {panTop, Goods, panCustomerDetails->parentWidget()})
        SetTabOrder(TabStopsAsLaidOut(*Part->layout()));
    resize(screen()->availableSize() * 0.9);
}

QWidget* TSaleEditorForm::MakeHeader()
{
    const int Digit = fontMetrics().horizontalAdvance('0');
    Enlarge(*lblSaleNum, 1.25);
    lblSaleNum->setMinimumWidth(7 * Digit);
    edTotalDiscount->setFixedWidth(10 * Digit);
    edPaymentAfter->setFixedWidth(8 * Digit);
    edPaymentAfter->setAlignment(Qt::AlignRight);
    cbxPaymentType->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    cbxPaymentType->setMinimumContentsLength(14);

    auto* Header = new QWidget;
    auto* Grid = new QGridLayout(Header);
    Grid->setContentsMargins({});
    Grid->setVerticalSpacing(1);
    const std::pair<const char*, QWidget*> Fields[] = {
        {"Номер:", lblSaleNum},           {"&Дата:", dtpSaleDate},       {"Обща &ТО, %:", edTotalDiscount},
        {"Метод ТО:", cbxDiscountMethod}, {"П&лащане:", cbxPaymentType}, {"след дни:", edPaymentAfter}};
    int Column = 0;
    for (const auto& [Caption, Field] : Fields) {
        auto* Label = new QLabel(Caption);
        Label->setBuddy(Field);
        Grid->addWidget(Label, 0, Column);
        Grid->addWidget(Field, 1, Column++);
    }
    Grid->addWidget(lblPromDiscount, 0, Column, Qt::AlignRight);
    Grid->addWidget(SideButton(acMixedPayments), 1, Column, Qt::AlignLeft);
    Grid->setColumnStretch(Column, 1);
    return Header;
}

QWidget* TSaleEditorForm::MakeCustomerPage()
{
    const int Digit = fontMetrics().horizontalAdvance('0');
    edPrescriptionNo->setFixedWidth(14 * Digit);
    edPatientAge->setFixedWidth(7 * Digit);
    panPrescriptionInfo = Panel({
        {"УИН на лекар:", FDoctor},
        {"Rp. No:", edPrescriptionNo, "Rp. дата:", dtpPrescriptionDate, "Възраст:", edPatientAge},
        FRules.PrescriptionPapers ? TLayoutRow{FRules.PrescriptionPapers(FSale)} : TLayoutRow(),
        {"Забележка:", edSaleRemark},
        {"УИН на фармацевт:", FPharmacist},
    });
    auto* Content = new QWidget;
    Content->addAction(panCustomerDetails->Patient->acEditCustomer); // its key works on the whole page
    auto* Lines = new QVBoxLayout(Content);
    for (QWidget* Part : QWidgetList{panCustomerDetails, panPrescriptionInfo, panInvoice}) {
        if (Lines->count() > 0) {
            auto* Rule = new QFrame;
            Rule->setFrameStyle(int(QFrame::HLine) | QFrame::Sunken);
            Lines->addWidget(Rule);
        }
        Lines->addWidget(Part);
    }
    Lines->addStretch();
    const int Captions = fontMetrics().horizontalAdvance("УИН на фармацевт:") + 2 * Digit;
    for (QGridLayout* Rows : Content->findChildren<QGridLayout*>())
        if (const QLayoutItem* First = Rows->itemAtPosition(0, 0);
            First && qobject_cast<QLabel*>(First->widget()))
            Rows->setColumnMinimumWidth(0, Captions); // the fields of all three parts stand under each other

    // On a small screen this page scrolls: the sum must stay in sight.
    auto* Page = new QScrollArea;
    Page->setFrameShape(QFrame::NoFrame);
    Page->setFocusPolicy(Qt::NoFocus);
    Page->setWidgetResizable(true);
    Page->setWidget(Content);
    return Page;
}

QLayout* TSaleEditorForm::MakeButtons()
{
    auto* Column = new QVBoxLayout;
    const auto AddButtons = [Column](std::initializer_list<TAction*> Actions) {
        for (TAction* Action : Actions)
            Column->addWidget(SideButton(Action));
        Column->addSpacing(Column->spacing());
    };
    Column->setSpacing(fontMetrics().height() / 4);
    for (QCheckBox* Box : {cbPrintTicket, cbAdditionalDiscount}) {
        Box->setFocusPolicy(Qt::NoFocus);
        Column->addWidget(Box);
    }
    AddButtons({acAdd, acEdit, acDelete, acDrugReference});
    AddButtons({acShowPrintMenu, acSticker, acExportToFile, acSetPosTOToBuyPrice});
    Column->addLayout(FOfferedButtons = new QVBoxLayout);
    Column->addStretch();
    AddButtons({acMainMenu, acClose});
    return Column;
}

QWidget* TSaleEditorForm::MakeFooter()
{
    auto* Footer = new QFrame;
    Footer->setFrameShape(QFrame::StyledPanel);
    Footer->setBackgroundRole(QPalette::Base);
    Footer->setAutoFillBackground(true);
    Enlarge(*lblRedText, 3.4);
    SetTextColour(*lblRedText, QColor(192, 0, 0));
    Enlarge(*lblCustomer, 1);
    for (QLabel* Label : {lblCustomer, lblItemsCount, lblKeys})
        Label->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    lblCustomer->setAlignment(Qt::AlignBottom);
    lblItemsCount->setAlignment(Qt::AlignTop);
    lblKeys->setTextFormat(Qt::RichText);
    pnlBlackText->setAlignment(Qt::AlignRight | Qt::AlignVCenter); // the text's "=" leads to the sum

    auto* Grid = new QGridLayout(Footer);
    Grid->setVerticalSpacing(0);
    Grid->setHorizontalSpacing(fontMetrics().height());
    Grid->addWidget(lblCustomer, 0, 0);
    Grid->addWidget(lblItemsCount, 1, 0);
    Grid->addWidget(pnlBlackText, 0, 1, 2, 1);
    Grid->addWidget(lblRedText, 0, 2, 2, 1);
    Grid->setColumnStretch(0, 1);
    return Footer;
}

// Tells the keys that have no button.
void TSaleEditorForm::ShowKeys()
{
    QStringList Keys;
    for (const TAction* Action :
         {acFinishWithTicket, acFinish, acShowResto, acShowLots, acNextMeasure, acEscape})
        if (Action->isVisible() && (IsEditable() || Action == acEscape || Action == acShowResto))
            Keys << "<b>" + Action->shortcut().toString().replace("Return", "Enter") + "</b> " +
                        Action->text();
    lblKeys->setText(Keys.join(QString("&nbsp;").repeated(5)));
}

void TSaleEditorForm::Offer(EOfferPlace Place, TAction* Action)
{
    Action->setShortcutContext(Qt::WidgetWithChildrenShortcut);
    addAction(Action);
    if (Place == EOfferPlace::Buttons)
        FOfferedButtons->addWidget(SideButton(Action));
    else if (Place == EOfferPlace::LinesMenu)
        mnuSaleItems.addAction(Action);
}

void TSaleEditorForm::AddLineWidget(const TLineWidgetMaker& Make)
{
    FEntry->AddField(Make([this] { return WorkingLine(); }));
}

void TSaleEditorForm::AddLineColumn(const TGridColumn& Column, const std::function<void()>& DoubleClicked)
{
    dgrSaleItems->AddColumn(Column);
    FColumnClicks[Column.Field] = DoubleClicked;
}

void TSaleEditorForm::AddPage(const QString& Title, QWidget* Page)
{
    pcSale->addTab(Page, Title);
}

void TSaleEditorForm::ShowPage(QWidget* Page, bool Visible)
{
    pcSale->setTabVisible(pcSale->indexOf(Page), Visible);
}
