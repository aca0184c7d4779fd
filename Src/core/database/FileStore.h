#pragma once

#include "Platform/xml/XMLDocument.h"

class QIODevice;

// Files that travel with the database, so that every workstation can open
// them: documents exchanged with the fund and the health information system.
// They are kept packed; the record that owns a file remembers its number.

int FileStoreAddFile(const QString& Path);         // the new number
int FileStoreAddFileIfExists(const QString& Path); // -1 when there is no such file
int FileStoreAddStream(const QString& FileName, QIODevice& Stream);
void FileStoreUpdate(int ID, QIODevice& Stream);

bool FileStoreRecordExists(int ID);
QString GetStoredFileName(int ID);

// These raise when there is no such file, or when it is damaged.
QByteArray FileStoreLoadPacked(int ID);
QByteArray FileStoreLoad(int ID);
void SaveStoredFileToDisk(int ID, const QString& Path);
TXMLDocument LoadStoredXMLDocument(int ID);
