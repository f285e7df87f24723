using Engine;
using KalnMeta;

namespace KalnClient;

/// <summary>Switches of developers, which stay on this device. Each row names one that the game asks somewhere.</summary>
public abstract class AOptionMenu : DebugPanel
{
    protected DebugToggle Option(string title, string note, FeatureToggle toggle, Action<bool>? then = null) => new(title, () => Menus.Settings.IsFeatureToggleEnabled(toggle), isOn =>
    {
        Menus.Settings.SetFeatureToggle(toggle, isOn);
        then?.Invoke(isOn);
    }) { Note = note };
}

public sealed class GameOptionMenu : AOptionMenu
{
    public override string Name => "Options of the game";
    public override int Order => 20;

    private Settings Settings => Menus.Settings;
    private WidgetPool Pool => (WidgetPool)Menus.WidgetPool;

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugToggle("Cheat mode", Settings.IsCheatModeEnabled, isOn =>
        {
            Settings.CheatMode = isOn;
            Menus!.BattleMenus.kalnGameHud?.Try(it => it.SetCheating(Settings.IsCheatModeEnabled()));
        }) { Note = "Battles can be won and lost by a tap, and some pages have more buttons" },
        new DebugToggle("Silent mode", Settings.IsSilentModeEnabled, Settings.SetSilentModeEnabled) { Note = "Nothing comes up by itself" },
        new DebugToggle("Hide tutorials", () => !Settings.ShouldShowTutorials(false), isOn => Settings.SetShowTutorials(!isOn)) { Note = "None is started" },
        Option("Show frames a second", "", FeatureToggle.ShowFps),
        Option("Always sixty frames a second", "Also in tests that ask for fewer, and in spite of the next option", FeatureToggle.ForceHighFps),
        Option("Few frames a second", "Five, as on a device that is too slow", FeatureToggle.ForceLowFps) with { IsDangerous = true },
        new DebugToggle("No shade", () => !RenderSettings.HasShade, isOn => RenderSettings.HasShade = !isOn) { Note = "Tells what it costs. What stands still loses it with the next scene" },
        new DebugToggle("No smooth edges", () => !RenderSettings.IsSmooth, isOn => RenderSettings.IsSmooth = !isOn) { Note = "One point is drawn for each that is seen" },
        new DebugNumber("Points drawn, of 100", 25, 100, () => (int)MathF.Round(RenderSettings.Scale * 100), share => RenderSettings.Scale = share / 100f) { Note = "Scenes get coarser. Until the game is closed" },
        Option("Wide window", "An upright one is turned, now and at each start", FeatureToggle.ForceWidescreenMode, _ => Settings.ApplyWideWindow()),
        Option("Sort popups by the back key", "The one that it closes first lies on top", FeatureToggle.AutoSortPopups),
        Option("Log what is tapped", "", FeatureToggle.PrintClicks),
        Option("Buttons that let the computer play", "In all battles", FeatureToggle.AutoPlay),
        Option("Control enemies", "Lets you play with the enemy units", FeatureToggle.ControlsEnemyUnits) with { IsDangerous = true },
        Option("Show allied units before battles", "Players do not see them", FeatureToggle.ShowAlliedUnitsInBPP),
        Option("Show hidden tiles", "Tells for a tile which others it hides", FeatureToggle.Battle_UseTileFocusedObscuringVisualization),
        Option("Show what hides a target", "", FeatureToggle.Battle_UseTargetFocusedObscuringVisualization),
        Option("No sounds of the surroundings", "", FeatureToggle.DisableAmbienceSound),
        new DebugToggle("Log what decides about those sounds", () => SoundThemeSetup.Default.debugLog, isOn => SoundThemeSetup.Default.debugLog = isOn) { Note = "How much of the board is water" },
        Option("Find replay bugs", "Each battle is compared with its recording after every move, which takes very long", FeatureToggle.FindReplayBugs) with { IsDangerous = true },
        Option("Keep a replay after every move", "Slow, but nothing is lost when a battle crashes", FeatureToggle.Battle_SaveTempReplay),
        Option("Watch for freezes in battles", "", FeatureToggle.UseTarvoFreezeDetectorInBattle), Option("Watch for freezes in menus", "", FeatureToggle.UseTarvoFreezeDetectorInMeta),
        Option("Take items off", "Heroes can lay them down", FeatureToggle.UnequipItems), Option("Suspend the guild", "Shows what its members see then", FeatureToggle.ForceGuildSuspended),
        Option("Lessons as for a mouse", "Also where there is a touch screen", FeatureToggle.ForceDesktopTutorials),
        Option("Other list of guilds", "As the server sorts them for experiments", FeatureToggle.ExperimentalListGuilds),
        Option("A forced update at the next start", "Once", FeatureToggle.ForceUpdateOnce) with { IsDangerous = true },
        new DebugToggle("Begin late", () => Startup.Delay > 0, isOn => Startup.Delay = isOn ? Startup.LongDelay : 0) { Note = $"{Startup.LongDelay} s after the first tap, so that a profiler can be attached" },
        Option("All tips after defeats", "Three at a time, whatever the level", FeatureToggle.ShowAllDefeatTips),
        Option("News that are not out yet", "", FeatureToggle.AllowPreviewNewsfeed, _ => Menus.Player.NewsfeedManager.ToggleActiveNewsfeedType()),
        Option("Consents of tomorrow", "The version that is being tried", FeatureToggle.PreviewConsentVersion),
        Option("As if in Korea", "With the terms and notes that belong there", FeatureToggle.FakeBeingKoreanInKorea),
        new DebugToggle("Names in place of texts", () => Terms.ShowsKeys, isOn =>
        {
            Terms.ShowsKeys = isOn;
            Menus.FollowLanguage();
        }) { Note = "What still reads as words has no text in this language" },
        new DebugToggle("Change the language on all pages", Settings.ShouldShowDebugLanguageSwitcher, isOn =>
        {
            Settings.SetShowDebugLanguageSwitcher(isOn);
            DebugWidget.Get<SetLanguageTextmeshProDropdown>(Menus).Show(isOn);
        }),
        Option("Try memory on all pages", "Collects and makes garbage", FeatureToggle.MemoryDebugControls, isOn => DebugWidget.Get<DebugGcButton>(Menus).Show(isOn)),
        new DebugToggle("Log what lays out the shop", () => UiComposerCommandDebug.Enabled, isOn => UiComposerCommandDebug.Enabled = isOn) { Note = "Each command tells what it did" },
        new DebugToggle("Log pooled widgets", () => Pool.EnableLog, isOn => Pool.EnableLog = isOn) { Note = "Each time one is taken or comes back" },
        new DebugToggle("No pooled widgets", () => Pool.IsDisabled, isOn => Pool.IsDisabled = isOn) { Note = "Each is made anew: tells whether a fault comes from an old one" },
        Option("Wait between scenes", "A second in which nothing of either is in memory", FeatureToggle.SnapshotWindowInLoader),
        Option("Write down what memory holds", "With that wait: when the menus come for the fifth and for the tenth time, and then the game closes", FeatureToggle.MemorySnapshotInLoader,
            _ => MemoryProfilingUtils.ResetLoopCount()) with { IsDangerous = true },
        new DebugToggle("Notice for saves", Settings.IsShowSaveNotifications, Settings.SetShowSaveNotifications),
        new DebugToggle("Log what the game says", Settings.IsLogsEnabled, isOn =>
        {
            Settings.SetLogsEnabled(isOn);
            KalnViewLogger.SetEnabled(Globals.Get()!.IsLogging);
        }) { Note = "Without it only what went on before an error is kept" },
        Option("Ping the server in matches", "A line that has gone silent is noticed sooner. From the next connection on", FeatureToggle.WebSocketCustomPing),
        Option("Log what is loaded", "Pictures and models, and who wants them", FeatureToggle.AssetBundleDebugLog, isOn => KalnAssets.HasDebugLog = isOn),
        Option("Log what brings videos", "", FeatureToggle.PrintAdDebugLog, Menus.Campaign!.Player.Ads.EnableDebugOutput),
        new DebugToggle("Write a log file", Settings.LogSettings.ShouldLogToDisk, Settings.LogSettings.SetShouldLogToDisk),
        .. TarvoLogMessageReceivedHandler.Categories.Select(it => new DebugToggle($"Log {it}", () => Settings.LogSettings.ShouldLogForCategory(it), isOn => Settings.LogSettings.SetLogEnabledForCategory(it, isOn))),
    ];
}

/// <summary>Takes parts of the battle's display away, for recordings.</summary>
public sealed class BattleUIOptionMenu : AOptionMenu
{
    public override string Name => "Options of battles";
    public override int Order => 25;

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugText(() => "What is hidden is gone from the next battle on"),
        Option("Tell about tiles", "Where each is and what it does", FeatureToggle.ShowBoardInfo, Menus.viewCommandExecutor.ToggleBoardInfo),
        Option("Hide turn changes", "", FeatureToggle.BattleUI_HideTurnChange), Option("Hide health bars", "", FeatureToggle.BattleUI_HideHealthBars),
        Option("Hide the bar on top", "", FeatureToggle.BattleUI_HideTopBar), Option("Hide abilities", "", FeatureToggle.BattleUI_HideAbilityButtons),
        Option("Hide all other buttons", "Nobody can stop the battle or end a turn then", FeatureToggle.BattleUI_HideMiscButtons, Menus.viewCommandExecutor.ForceHideMiscBattleButtons) with { IsDangerous = true },
        Option("Hide the grid", "", FeatureToggle.BattleUI_HideGridOverlay, Menus.viewCommandExecutor.ForceHideGridOverlay),
        Option("Hide marks and bars", "On tiles and units, and what is chosen", FeatureToggle.BattleUI_HideTileAndUnitAndSelectionOverlays, Menus.viewCommandExecutor.ForceHideAllTileAndUnitAndSelectionOverlays),
        Option("Hide steps of health bars", "", FeatureToggle.BattleUI_HideUnitBarSegments), Option("Hide damage", "", FeatureToggle.BattleUI_HideDamageFlyouts),
        Option("Hide what is said about blows", "", FeatureToggle.BattleUI_HideAdditionalDamageFlyouts),
        Option("Hide all other words", "", FeatureToggle.BattleUI_HideAllOtherBattleFlyouts),
    ];
}

public sealed partial class ViewCommandExecutor
{
    /// <summary>None outside battles.</summary>
    internal static KalnGameViews? Battle => Engine.SceneObject.FindAll<KalnMainView>().FirstOrDefault()?.GameViews as KalnGameViews;

    public void ToggleBoardInfo(bool isOn)
    {
        foreach (var tile in Battle?.GetAllTileViews() ?? [])
        {
            if (isOn) tile.ShowDebugInfo();
            else tile.HideDebugLogic();
        }
    }

    public void ForceHideGridOverlay(bool isOn) => Battle?.ForceHideGridOverlay(isOn);
    public void ForceHideAllTileAndUnitAndSelectionOverlays(bool isOn) => Battle?.ForceHideAllTileAndUnitAndSelectionOverlays(isOn);

    public void ForceHideMiscBattleButtons(bool isOn)
    {
        if (Battle != null) menus.BattleMenus.kalnGameHud?.Try(it => it.HideMiscButtons(isOn));
    }
}
