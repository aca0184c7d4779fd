#include "Src/nomenclatures/labels/StickerPrinter.h"

#include "Platform/values/Format.h"
#include "Src/nomenclatures/labels/LabelTool.h"

void TStickerPrinter::Print() const
{
    QList<QStringList> Lines;
    for (const TSticker& Sticker : FStickers)
        Lines += {Sticker.ArticleName, Sticker.CustomerName, Sticker.Date.toString("dd.MM.yyyy"),
                  Sticker.Usage,       Sticker.Lots,         FormatFloat("0.##", Sticker.Packs)};
    PrintByTool("Stickers", "sp.dat", Lines);
}
