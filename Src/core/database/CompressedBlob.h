#pragma once

#include <QByteArray>
#include <QString>

// A long text as a column keeps it: its bytes in Windows-1251, packed behind their count.
//
//     ExecSQL("UPDATE E_PRESCRIPTION SET RAW_DATA = :DATA WHERE ...", {{"DATA", CompressedBlob(Text)}});
//     Text = GetDecompressedBlobText(Row["RAW_DATA"].AsBytes());
QByteArray CompressedBlob(const QString& Text);
QString GetDecompressedBlobText(QByteArray Blob); // empty for a null column
