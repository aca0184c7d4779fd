#include "Src/counter/blank/LotsForm.h"

#include "Src/core/Messages.h"
#include "Src/counter/closing/Placard.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QLabel>
#include <QScreen>
#include <QSplitter>

TLotsForm::TLotsForm(const TArticle& Article, QList<TLot>& Lots, QWidget* Owner)
    : TTVNForm("Разпределение по партиди", Owner),
      FGrid(new TLotGrid(Article, Lots)),
      FArticle(Article),
      FLots(Lots)
{
    acShowHelp->setToolTip("Клавиши за работа");
    EnableWhen({acOK}, [this] { return !FLots.isEmpty(); });
    FStray.BeforeKeys = [this] { FBeforeKeys = FLots; };
    FormStore.Keep({FGrid->dgrSticker, FGrid->findChild<QSplitter*>()});
}

void TLotsForm::LayOut(const std::vector<TAction*>& More)
{
    auto* Heading = new QLabel(FArticle.CYR_NAME());
    Enlarge(*Heading, 1.25);
    FillRow(*Heading);
    TLayoutRow Head = {Heading};
    for (TAction* Action : More)
        Head.push_back(SideButton(Action));
    Head.push_back(SideButton(acShowHelp));
    Lay({{Panel({Head})}, {FGrid}, {acOK, acCancel}});
    resize(QSize(fontMetrics().horizontalAdvance('0') * 120, fontMetrics().height() * 26)
               .boundedTo(screen()->availableSize()));
    FGrid->setFocus();
}

void TLotsForm::Propose(int Required, const QString& DistributedBy)
{
    FGrid->ShowLots(Required);
    setWindowTitle(
        Format("Разпределяне на %s %s (%d %s) по %s", {FGrid->QuantityText(Required), PackName(), Required,
                                                       FArticle.AtomicMeasureName(), DistributedBy}));
}

// The grid gets the keys whatever cell or button has the focus: that may change during a scan.
bool TLotsForm::KeyPreview(QKeyEvent& Key)
{
    return FStray.Refuse(Key, FGrid, [this] { FGrid->PutBack(FBeforeKeys); }) || FGrid->TakeKey(Key);
}

QString TLotsForm::PackName() const
{
    return FArticle.Measures().empty() ? QString() : FArticle.Measures().front().Name;
}

void TLotsForm::acOKExecute()
{
    FGrid->dgrSticker->DataSet()->CheckBrowse();
    if (TotalTaken(FLots) == 0)
        ShowError("Отпуснатото количество трябва да е по-голямо от 0");
    else if (FGrid->Missing() <= 0 ||
             !ConfirmStaying(
                 Format("Има %s неразпределена(и) %s!\r\n\r\nЖелаете ли да останете в разпределението?",
                        {FGrid->QuantityText(FGrid->Missing()), PackName()})))
        return CloseWith(mrOk);
    FGrid->setFocus();
}

void TLotsForm::acShowHelpExecute()
{
    ShowInfo("КЛАВИШИ ЗА РАБОТА С ДИАЛОГА:\r\n"
             "\"+\" - Увеличаване на количеството с 1 опаковка.\r\n"
             "\"-\" - Намаляване на количеството с 1 опаковка.\r\n"
             "\"Insert\" - Увеличаване на количеството с 1 таблетка.\r\n"
             "\"Delete\" - Намаляване на количеството с 1 таблетка.");
}
