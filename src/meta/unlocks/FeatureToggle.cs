/*
 * Names the local switches that FeatureUnlocker.IsFeatureToggleEnabled looks up in its settings.
 * FeatureUnlocker itself asks for four: UnequipItems decides alone, while WebSocketCustomPing and
 * the two freeze detector entries each act as an alternative to a flag in the configuration.
 */
namespace KalnMeta;

/// <summary>The features that developers can switch on in the local settings, by name.</summary>
public enum FeatureToggle
{
    /// <summary>
    /// The numbers are explicit and have gaps at 2, 18, 38 and 49, so position in the list means
    /// nothing. An entry added at the end without a number would get 53.
    /// </summary>
    ShowFps = 0, ForceHighFps = 1, ShowBoardInfo = 3, ControlsEnemyUnits = 4, AutoPlay = 5, FakeBeingKoreanInKorea = 6, BattleUI_HideDamageFlyouts = 7,
    BattleUI_HideHealthBars = 8, BattleUI_HideTopBar = 9, BattleUI_HideTurnChange = 10, Battle_UseTileFocusedObscuringVisualization = 11,
    Battle_UseTargetFocusedObscuringVisualization = 12, PrintClicks = 13, GlobalLaunch = 14, DisableAmbienceSound = 15, FindReplayBugs = 16,
    AllowPreviewNewsfeed = 17, PrintAdDebugLog = 19, UseTarvoFreezeDetectorInBattle = 20, UseTarvoFreezeDetectorInMeta = 21, Parallaxing = 22,
    SacrilegiousParallaxing = 23, UnequipItems = 24, BattleUI_HideAbilityButtons = 25, BattleUI_HideMiscButtons = 26, BattleUI_HideGridOverlay = 27,
    BattleUI_HideAllOtherBattleFlyouts = 28, BattleUI_HideAdditionalDamageFlyouts = 29, BattleUI_HideTileAndUnitAndSelectionOverlays = 30,
    BattleUI_HideUnitBarSegments = 31, SnapshotWindowInLoader = 32, ClearDlcOnAppStart = 33, MemoryDebugControls = 34,
    DisableAssetBundleBackgroundDownload = 35, ForceResetValidation = 36, ShowAlliedUnitsInBPP = 37, AutoSortPopups = 39, WebSocketCustomPing = 40,
    ForceLowFps = 41, ForceGuildSuspended = 42, ExperimentalListGuilds = 43, ShowAllDefeatTips = 44, Battle_SaveTempReplay = 45, ForceUpdateOnce = 46,
    PreviewConsentVersion = 47, AssetBundleDebugLog = 48, ForceDesktopTutorials = 50, ForceWidescreenMode = 51, MemorySnapshotInLoader = 52,
}
