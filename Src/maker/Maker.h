#pragma once

// What comes from the program's maker: new versions, patches, news, help and remote support.

void ConnectMaker(); // once, when the program starts
