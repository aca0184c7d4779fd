#include "Src/orders/files/TransferList.h"

#include "Platform/files/Files.h"
#include "Src/core/files/ProgramFiles.h"
#include "Src/core/workstation/AppOptions.h"

#include <QDir>
#include <QFile>

static QString TransferFile()
{
    return QDir(TAppOptions::ProgramFolder()).filePath("TransOrdArt.log");
}

bool IsTransferListThere()
{
    return QFile::exists(TransferFile());
}

std::vector<TWanted> ReadTransferList(QStringList& Unreadable)
{
    std::vector<TWanted> Articles;
    if (!IsTransferListThere())
        return Articles;
    for (const QByteArray& Line : ReadFile(TransferFile()).split('\n')) {
        const QString Text = QString::fromLatin1(Line).trimmed();
        if (Text.isEmpty())
            continue;
        try {
            TWanted Each;
            SplitIntPair(Text, '\t', Each.ArticleID, Each.Quantity);
            Articles.push_back(Each);
        } catch (const EError&) {
            Unreadable += Text;
        }
    }
    return Articles;
}

int ParkedQuantity(int ArticleID)
{
    int Quantity = 0;
    QStringList Unreadable;
    for (const TWanted& Each : ReadTransferList(Unreadable))
        if (Each.ArticleID == ArticleID)
            Quantity += Each.Quantity;
    return Quantity;
}

void Park(int ArticleID, int Quantity)
{
    QStringList Unreadable;
    std::vector<TWanted> Articles = ReadTransferList(Unreadable);
    const auto There = std::ranges::find(Articles, ArticleID, &TWanted::ArticleID);
    if (There == Articles.end())
        Articles.push_back({.ArticleID = ArticleID, .Quantity = Quantity});
    else
        There->Quantity += Quantity;
    WriteTransferList(Articles);
}

void WriteTransferList(const std::vector<TWanted>& Articles)
{
    if (Articles.empty()) {
        if (QFile File(TransferFile()); File.exists() && !File.remove())
            throw EError("Грешка при изтриването на списъка със стоки за прехвърляне!");
        return;
    }
    WriteFile(TransferFile(), [&](QIODevice& File) {
        for (const TWanted& Each : Articles)
            WriteAll(File, QString("%1\t%2\r\n").arg(Each.ArticleID).arg(Each.Quantity).toLatin1());
    });
}
