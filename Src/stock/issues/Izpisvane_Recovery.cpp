#include "Src/stock/issues/Izpisvane.h"

#include "Library/streams/DVBinReader.h"
#include "Library/streams/DVBinWriter.h"
#include "Library/streams/PassValues.h"
#include "Platform/files/Files.h"

#include <QFile>

static void PassHeader(auto& Stream, auto& H)
{
    PassAll(Stream, H.DocumentDate, H.Remark, H.CustomerID, H.ReasonID, H.InvPaymentDate, H.InvPaymentTypeID,
            H.SespaInvCorTypeID, H.CountryCode);
}

void TIzpisvane::WriteRecoverFile(const QString& FileName) const
{
    WriteFile(FileName, [&](QIODevice& File) {
        TDVBinWriter Writer(&File);
        PassHeader(Writer, *this);
        for (const TIzpisvaneArticle& Article : Articles) {
            PassAll(Writer, Article.ArticleID, Article.EMVSInfo, int(Article.Items.size()));
            for (const TIzpisvaneArticleItem& Lot : Article.Items)
                PassAll(Writer, Lot.DeliveryItemID, Lot.GivenQuantity);
        }
    });
}

void TIzpisvane::ReadRecoverFile(const QString& FileName)
{
    QFile File(FileName);
    OpenForReading(File);
    TDVBinReader Reader(&File);
    PassHeader(Reader, *this);
    while (!File.atEnd()) {
        TIzpisvaneArticle& Article = ArticleFor(Reader.ReadInteger());
        PassAll(Reader, Article.EMVSInfo);
        for (int Count = Reader.ReadInteger(); Count > 0; --Count) {
            TIzpisvaneArticleItem& Lot = Article.Items.emplace_back();
            PassAll(Reader, Lot.DeliveryItemID, Lot.GivenQuantity);
        }
        Article.Items = OfferedLots(Article); // as they are now: others have taken from them
    }
}
