/*
 * Gives the events of the settings object their texts. Each is made of the class name, the
 * member's name and Evt, so a new event should keep to that pattern and needs a text of its own to
 * be told from the others.
 */
#include "VEXKySettingCBManager.h"

// These pointers are set from literals, which C++ does before it runs any initialiser that needs
// code. Statics of other files can therefore use them already while they are being set up.
const char* const VEXKySettingCBManager::AttenuateSpeedModification =
    "VEXKySettingCBManagerAttenuateSpeedModificationEvt";
const char* const VEXKySettingCBManager::AutoDetectSnapModification =
    "VEXKySettingCBManagerAutoDetectSnapModificationEvt";
const char* const VEXKySettingCBManager::ContinuityShowModification =
    "VEXKySettingCBManagerContinuityShowModificationEvt";
const char* const VEXKySettingCBManager::ControlPointShowModification =
    "VEXKySettingCBManagerControlPointShowModificationEvt";
const char* const VEXKySettingCBManager::CouplingPointShowModification =
    "VEXKySettingCBManagerCouplingPointShowModificationEvt";
const char* const VEXKySettingCBManager::DashboardStyleModification =
    "VEXKySettingCBManagerDashboardStyleModificationEvt";
const char* const VEXKySettingCBManager::KeepOriginalModification = "VEXKySettingCBManagerKeepOriginalModificationEvt";
const char* const VEXKySettingCBManager::MultiModification = "VEXKySettingCBManagerMultiModificationEvt";
const char* const VEXKySettingCBManager::NewOpenBodyModification = "VEXKySettingCBManagerNewOpenBodyModificationEvt";
const char* const VEXKySettingCBManager::OrderShowModification = "VEXKySettingCBManagerOrderShowModificationEvt";
const char* const VEXKySettingCBManager::TemporyAnalysisModification =
    "VEXKySettingCBManagerTemporyAnalysisModificationEvt";
const char* const VEXKySettingCBManager::TensionShowModification = "VEXKySettingCBManagerTensionShowModificationEvt";
