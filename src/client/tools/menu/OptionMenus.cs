/*
 * Builds two pages of developer switches and carries out what some of them do at once. A row holds
 * a getter and a setter, so it shows the current value of the settings or of a static switch and
 * not a copy. Option covers the common case of a stored feature toggle with an optional follow-up.
 * Follow-ups for battles go through ViewCommandExecutor, which looks up the current battle's views
 * on each call and does nothing to them when there is no battle.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The developers' switches, which are saved on this device. Each row names a switch that the game uses somewhere.</summary>
public abstract class AOptionMenu : DebugPanel
{
    /// <summary>
    /// The getter asks the settings each time, so a toggle changed elsewhere, as SwitchCheats does
    /// with the memory controls, shows correctly here. Leave out the last argument if nothing has
    /// to happen beyond storing the value.
    /// </summary>
    protected DebugToggle Option(string title, string note, FeatureToggle toggle, Action<bool>? then = null) => new(title, () => Menus.Settings.IsFeatureToggleEnabled(toggle), isOn =>
    {
        // Stored before the follow-up runs, so that code called there, such as the update of the
        // autoplay buttons, already finds the new value in the settings.
        Menus.Settings.SetFeatureToggle(toggle, isOn);
        then?.Invoke(isOn);
    }) { Note = note };
}

/// <summary>
/// Holds the switches that concern the whole game. Rows made by Option store a feature toggle; the
/// plain DebugToggle rows are for values with a property or method of their own, in the settings or
/// in static fields.
/// </summary>
public sealed class GameOptionMenu : AOptionMenu
{
    /// <summary>The greatest width and height of the window.</summary>
    private const int LargestWindow = 8192;

    /// <summary>
    /// What was typed as the window's size but not yet applied. Null means that nothing is pending,
    /// and the input then shows the real size, such as 1280x720.
    /// </summary>
    private string? _window;

    public override string Name => "Options of the game";
    public override int Order => 20;

    private Settings Settings => Menus.Settings;
    /// <summary>
    /// The log and bypass switches are set on the concrete pool, hence the cast; a pool of another
    /// class would make it throw when one of those rows is read or switched.
    /// </summary>
    private WidgetPool Pool => (WidgetPool)Menus.WidgetPool;

    /// <summary>
    /// Each read builds new rows, so nothing may be remembered in a row. Several titles are the
    /// reverse of what is stored: "Hide Tutorials" and the "Disable" rows negate the value in both
    /// getter and setter, and a change to one side needs the same change to the other. The render
    /// scale row is on for any scale but 1; switching it on stores 0.8, and off stores 1. The delay
    /// row likewise counts any delay above 0 as on, and stores LongDelay or 0.
    /// </summary>
    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugToggle("Cheat mode", Settings.IsCheatModeEnabled, isOn =>
        {
            // Goes through SwitchCheats and not straight to the settings, so that the memory
            // controls cannot stay on after cheats are switched off.
            SwitchCheats(Menus, isOn);
            // The HUD gets the value read back from the settings, so this has to follow the
            // switch. With no HUD there is nothing to update.
            Menus.BattleMenus.kalnGameHud?.Try(it => it.SetCheating(Settings.IsCheatModeEnabled()));
        }) { Note = "Battles can be won and lost by a tap, and some pages have more buttons" },
        new DebugToggle("Silent mode", Settings.IsSilentModeEnabled, Settings.SetSilentModeEnabled) { Note = "Nothing comes up by itself" },
        Option("Show FPS", "Show fps counter", FeatureToggle.ShowFps),
        new DebugToggle("Hide Tutorials", () => !Settings.ShouldShowTutorials(false), isOn => Settings.SetShowTutorials(!isOn)) { Note = "No tutorials are started" },
        Option("Allow Preview Newsfeed", "Show blog posts that are not published yet", FeatureToggle.AllowPreviewNewsfeed, _ => Menus.Player.NewsfeedManager.ToggleActiveNewsfeedType()),
        Option("Control enemies", "Lets you play with the enemy units to test different scenarios", FeatureToggle.ControlsEnemyUnits) with { IsDangerous = true },
        Option("Fake being Koran in Korea", "Shows special info in shop and Korean ToS", FeatureToggle.FakeBeingKoreanInKorea),
        Option("Show allied units in BPP", "normally hidden to the players but useful for designers", FeatureToggle.ShowAlliedUnitsInBPP),
        Option("High FPS", "Forces that all game runs always at 60 fps", FeatureToggle.ForceHighFps),
        Option("Low FPS", "Forces that all game runs always at 5 fps", FeatureToggle.ForceLowFps) with { IsDangerous = true },
        Option("Autoplay", "Shows the autoplay buttons in battle", FeatureToggle.AutoPlay, _ => Menus.BattleMenus.kalnGameHud?.Try(static it => it.UpdateAutoPlayButtons())),
        Option("Show obscured tiles", "Use a tile-focused obscured tiles display mode", FeatureToggle.Battle_UseTileFocusedObscuringVisualization),
        Option("Alternative obscuring mode", "Uses a target-focused obscured tiles display mode", FeatureToggle.Battle_UseTargetFocusedObscuringVisualization),
        Option("Print click targets", "Raycasts and prints all click targets in the console", FeatureToggle.PrintClicks),
        Option("Disable Ambience Sound", "Disables all Ambience sounds in the game", FeatureToggle.DisableAmbienceSound),
        Option("Find replay bugs", "Help find replay bugs in battle", FeatureToggle.FindReplayBugs) with { IsDangerous = true },
        Option("Save temp replay", "Save replay after every move in battle. Hurts performance but useful if battle crashes.", FeatureToggle.Battle_SaveTempReplay),
        Option("Ads: Enable debug log", "What brings videos tells each step", FeatureToggle.PrintAdDebugLog, Menus.Campaign.Player.Ads.EnableDebugOutput),
        Option("Engine freeze detector (battle)", "If the engine freezes in battle, this will trigger something to deal with it", FeatureToggle.UseTarvoFreezeDetectorInBattle),
        Option("Engine freeze detector (meta)", "If the engine freezes in meta, this will trigger something to deal with it", FeatureToggle.UseTarvoFreezeDetectorInMeta),
        Option("Parallaxing", "Heroes and places behind pages follow the pointer", FeatureToggle.Parallaxing),
        Option("Parallaxing of places", "Without it only heroes follow the pointer, and places stand still", FeatureToggle.SacrilegiousParallaxing),
        Option("Unequip items", "Show a button in the item equip popup to unequip items", FeatureToggle.UnequipItems),
        Option("Memory snapshot window", "Loading screen does some cleanup and lingers to allow memory snapshots", FeatureToggle.SnapshotWindowInLoader),
        // The snapshot is taken at the fifth and the tenth return to the menus, and then the game closes.
        Option("Take memory snapshot in window", "Automatically takes a snapshot during the snapshot window", FeatureToggle.MemorySnapshotInLoader,
            _ => MemoryProfilingUtils.ResetLoopCount()) with { IsDangerous = true },
        Option("Memory debug controls", "Enables GC button, cheat mode and fps counter", FeatureToggle.MemoryDebugControls, isOn => DebugWidget.Get<DebugGcButton>(Menus).Show(isOn)),
        Option("Force reset server validation", "Blocks you from reseting before the real reset date", FeatureToggle.ForceResetValidation),
        Option("Auto sort popups", "Experimental: Use BackButtonManager to draw-order sort popups.", FeatureToggle.AutoSortPopups),
        Option("Custom WS ping", "Use custom WebSocket ping.", FeatureToggle.WebSocketCustomPing),
        Option("Force Suspend Guild", "Force enable the Guild Suspended UI", FeatureToggle.ForceGuildSuspended),
        Option("List Guilds", "Experimental List Guilds", FeatureToggle.ExperimentalListGuilds),
        Option("Show all Defeat Tips", "Lists all existing tips, 3 at a time, regardless of level.", FeatureToggle.ShowAllDefeatTips),
        Option("Force Update once", "Pretends there is a force update active next app start.", FeatureToggle.ForceUpdateOnce) with { IsDangerous = true },
        Option("Consent Preview", "Use the preview version of the consent config.", FeatureToggle.PreviewConsentVersion),
        Option("Debug log asset bundles", "Logs all loading and unloading of asset bundles", FeatureToggle.AssetBundleDebugLog, isOn => KalnAssets.HasDebugLog = isOn),
        Option("Force desktop specific tutorials", "Shows tutorials in desktop mode, when supported", FeatureToggle.ForceDesktopTutorials),
        Option("Force widescreen (simulate Desktop)", "Render the game in widescreen mode as done on desktop.", FeatureToggle.ForceWidescreenMode, _ => Settings.ApplyWideWindow()),
        new DebugToggle("Delay game loading", () => Startup.Delay > 0, isOn => Startup.Delay = isOn ? Startup.LongDelay : 0)
        { Note = $"Delaying game start by {Startup.LongDelay}s. Useful for attaching the profiler" },
        new DebugHeading("Drawing"),
        new DebugChoice("Unit render resolution", ["Low", "High"], () => Settings.HasFineUnits ? 1 : 0, index => Settings.HasFineUnits = index == 1),
        // Objects that stand still lose their shadow when the next scene is loaded.
        new DebugToggle("Disable Shadows", () => !Settings.EnableShadows, isOn => Settings.EnableShadows = !isOn),
        new DebugToggle("Disable Post Effects", () => !Settings.EnablePostEffects, isOn => Settings.EnablePostEffects = !isOn), new DebugToggle("Disable Anti-Alias", () => !Settings.UseAntiAlias, isOn => Settings.UseAntiAlias = !isOn),
        new DebugToggle("Lower Render Scale by 20%", () => Settings.RenderScale != 1, isOn => Settings.RenderScale = isOn ? 0.8f : 1),
        new DebugInput("Size of the window", () => _window ?? $"{Display.Size.X}x{Display.Size.Y}", text => _window = text), new DebugButton("Resize the window", ResizeWindow),
        new DebugText(() => $"{typeof(GameServices).Assembly.GetName().Name} keeps its files in {PathHelper.GetPersistentDataPath()}"),
        new DebugHeading("On all pages"),
        new DebugToggle("Change the language on all pages", Settings.ShouldShowDebugLanguageSwitcher, isOn =>
        {
            Settings.SetShowDebugLanguageSwitcher(isOn);
            // The setting alone does not change the widget that is already there, so it is shown
            // or hidden here too.
            DebugWidget.Get<SetLanguageTextmeshProDropdown>(Menus).Show(isOn);
        }),
        new DebugToggle("Notice for saves", Settings.IsShowSaveNotifications, Settings.SetShowSaveNotifications),
        new DebugHeading("Logs"),
        new DebugToggle("Log what the game says", Settings.IsLogsEnabled, isOn =>
        {
            Settings.SetLogsEnabled(isOn);
            // Takes the verdict of Globals and not isOn, and asks for it only after the setting is
            // stored.
            KalnViewLogger.SetEnabled(Globals.Get().IsLogging);
        }) { Note = "Without it only what went on before an error is kept" },
        new DebugToggle("Log what decides about ambience sounds", () => SoundThemeSetup.Default.debugLog, isOn => SoundThemeSetup.Default.debugLog = isOn) { Note = "How much of the board is water" },
        new DebugToggle("Log what lays out the shop", () => UiComposerCommandDebug.Enabled, isOn => UiComposerCommandDebug.Enabled = isOn) { Note = "Each command tells what it did" },
        new DebugToggle("Log pooled widgets", () => Pool.EnableLog, isOn => Pool.EnableLog = isOn) { Note = "Each time one is taken or comes back" },
        new DebugToggle("No pooled widgets", () => Pool.IsDisabled, isOn => Pool.IsDisabled = isOn) { Note = "Each is made anew: tells whether a fault comes from an old one" },
        .. TarvoLogMessageReceivedHandler.Categories.Select(it => new DebugToggle($"LOG {it}", () => Settings.LogSettings.ShouldLogForCategory(it), isOn => Settings.LogSettings.SetLogEnabledForCategory(it, isOn))),
        new DebugToggle("Log to disk", Settings.LogSettings.ShouldLogToDisk, Settings.LogSettings.SetShouldLogToDisk),
    ];

    /// <summary>Switches cheats. The memory controls include cheats, so they are switched off together.</summary>
    internal static void SwitchCheats(MenuSystems menus, bool isOn)
    {
        // Only switching off needs this step. With the memory controls on and isOn false, their
        // toggle is removed, the GC button is hidden and cheat mode ends; with isOn true, only the
        // last statement runs and the memory controls stay as they are.
        if (!isOn && menus.Settings.IsFeatureToggleEnabled(FeatureToggle.MemoryDebugControls))
        {
            menus.Settings.RemoveFeatureToggle(FeatureToggle.MemoryDebugControls);
            DebugWidget.Get<DebugGcButton>(menus).SuperHide();
        }
        // Runs in both directions, whether or not the memory controls were on.
        menus.Settings.SetCheatMode(isOn);
    }

    /// <summary>Resizes the window. A text that is no size is ignored.</summary>
    private void ResizeWindow()
    {
        // The text must split at a small x into exactly two whole numbers, neither above 8192. So
        // 1280x720 resizes the window, while 1280, 1280x720x2 and 9000x720 leave it alone. A null
        // text fails the first pattern, so pressing the button with nothing typed changes nothing.
        if (_window?.Split('x') is [var x, var y] && int.TryParse(x, out var width) && int.TryParse(y, out var height) && Math.Max(width, height) <= LargestWindow) Display.Size = new(width, height);
        // Cleared whether the text was used or not, so that the input goes back to showing the
        // real size.
        _window = null;
    }
}

/// <summary>Hides parts of the battle's interface, for recordings.</summary>
public sealed class BattleUIOptionMenu : AOptionMenu
{
    public override string Name => "Options of battles";
    public override int Order => 25;

    /// <summary>
    /// Rows with only a feature toggle store it and do no more. Those that also name a method of
    /// the view executor call it right after storing, with the new value, so a running battle is
    /// told at once. The last row is different: it sets a static field of EffectsPlayer and stores
    /// no feature toggle.
    /// </summary>
    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugText(() => "What is hidden is gone from the next battle on"),
        Option("Show Board Info", "Show extra battle info in the board like tile grid position", FeatureToggle.ShowBoardInfo, Menus.viewCommandExecutor.ToggleBoardInfo),
        Option("Hide Turn Change", "", FeatureToggle.BattleUI_HideTurnChange), Option("Hide Health Bars", "", FeatureToggle.BattleUI_HideHealthBars),
        Option("Hide steps of Health Bars", "", FeatureToggle.BattleUI_HideUnitBarSegments), Option("Hide Top Info Bar", "", FeatureToggle.BattleUI_HideTopBar),
        Option("Hide Ability buttons", "", FeatureToggle.BattleUI_HideAbilityButtons),
        // With these buttons hidden, the player can't stop the battle or end a turn.
        Option("Hide danger zone/end turn/pause buttons", "", FeatureToggle.BattleUI_HideMiscButtons, Menus.viewCommandExecutor.ForceHideMiscBattleButtons) with { IsDangerous = true },
        Option("Hide tile/unit/selection overlays", "", FeatureToggle.BattleUI_HideTileAndUnitAndSelectionOverlays, Menus.viewCommandExecutor.ForceHideAllTileAndUnitAndSelectionOverlays),
        Option("Hide grid overlay", "", FeatureToggle.BattleUI_HideGridOverlay, Menus.viewCommandExecutor.ForceHideGridOverlay),
        Option("Hide damage flyouts", "", FeatureToggle.BattleUI_HideDamageFlyouts), Option("Hide crit/overkill flyouts", "", FeatureToggle.BattleUI_HideAdditionalDamageFlyouts),
        Option("Hide all other flyouts", "", FeatureToggle.BattleUI_HideAllOtherBattleFlyouts),
        new DebugToggle("Hide effects that models play by name", () => EffectsPlayer.disableEffects, isOn => EffectsPlayer.disableEffects = isOn),
    ];
}

public sealed partial class ViewCommandExecutor
{
    /// <summary>The views of the current battle; null without one.</summary>
    internal static KalnGameViews? Battle => Engine.SceneObject.FindAll<KalnMainView>().FirstOrDefault()?.GameViews as KalnGameViews;

    /// <summary>
    /// Switches the extra information on each tile of the current battle. The choice itself is
    /// already stored by the row that calls this.
    /// </summary>
    public void ToggleBoardInfo(bool isOn)
    {
        // Without a battle the list is empty, so the loop does nothing.
        foreach (var tile in Battle?.GetAllTileViews() ?? [])
        {
            if (isOn) tile.ShowDebugInfo();
            else tile.HideDebugLogic();
        }
    }

    /// <summary>
    /// The three methods from here on take true for hidden and false for shown again, the same
    /// sense as the toggles that call them.
    /// </summary>
    public void ForceHideGridOverlay(bool isOn) => Battle?.ForceHideGridOverlay(isOn);
    public void ForceHideAllTileAndUnitAndSelectionOverlays(bool isOn) => Battle?.ForceHideAllTileAndUnitAndSelectionOverlays(isOn);

    public void ForceHideMiscBattleButtons(bool isOn)
    {
        // The buttons belong to the HUD and not to the battle's views, so Battle serves only as a
        // test here: the HUD is left alone unless a battle is found.
        if (Battle != null) menus.BattleMenus.kalnGameHud?.Try(it => it.HideMiscButtons(isOn));
    }
}
