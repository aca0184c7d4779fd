#pragma once

#include "Src/core/named-settings/EnvironmentVariables.h"

// The tools with which the maker's staff looks at a workstation: where they are fetched from, their files and
// how they are called while they run.
inline const TEnvVar<QString> GetChainSupportFolderURL{"OrvelHttpSupportFolderPath",
                                                       "https://update.quarnel.example/support"};

inline const TEnvVar<QString> GetChainSupportExeName{"OrvelSupportExeName", "_QUARNEL_SUPPORT2.exe"};
inline const TEnvVar<QString> GetChainVNCExeName{"OrvelVNCExeName", "QuarnelVNC.exe"};

inline const TEnvVar<QString> GetChainTeamViewerProcessName{"OrvelTeamViewerProcessName", "TeamViewer.exe"};
inline const TEnvVar<QString> GetChainSupportProcessName{"OrvelSupportProcessNameVarName",
                                                         "_QUARNEL_SUPPORT2.exe"};
inline const TEnvVar<QString> GetChainVNCProcessName{"OrvelVNCProcessNameVarName", "QuarnelVNC.exe"};
