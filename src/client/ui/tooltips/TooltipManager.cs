using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <inheritdoc cref="ITooltipManager"/>
/// <remarks>A finger that leaves the screen anywhere but on the object closes them, as do the back key and the object's end.</remarks>
public sealed class TooltipManager : Behaviour, ITooltipManager, IBackButtonControlled
{
    /// <summary>One row of portraits and its title.</summary>
    public readonly record struct UnitGridRow(Action<Localize> TitleCallback, List<DynamicTooltipUnitGrid.UnitData> Units);

    private const int Order = 920;

    private readonly Stack<DynamicTooltip> _currentTooltips = [];
    private readonly List<Action> OnTooltipsClosedOnceCallbacks = [];
    private IBackButtonManager? _backButtonManager;
    private SceneObject? _currentSource;
    private Localize HiddenCallbackLocalize = null!;
    private bool _wasShownThisFrame, _preventHidingThisFrameBecauseOfTouch, _preventHidingNextTooltip;

    public bool IsPopup => false;
    public bool ShouldBeAlwaysOnTop => false;

    /// <summary>The manager on a canvas of its own, over all menus.</summary>
    public static TooltipManager Create(IBackButtonManager? backButtonManager)
    {
        var canvas = Pieces.Layer("Tooltips", Order);
        canvas.KeepAcrossScenes = true;
        var manager = canvas.Add<TooltipManager>();
        manager._backButtonManager = backButtonManager;
        return manager;
    }

    /// <summary>The one on top.</summary>
    public DynamicTooltip? GetCurrentTooltip() => _currentTooltips.TryPeek(out var top) ? top : null;

    /// <summary>For an object whose own tap opens a tooltip or keeps it open.</summary>
    public void PreventHidingThisFrameBecauseOfTouch() => _preventHidingThisFrameBecauseOfTouch = true;
    public void PreventHidingNextTooltip() => _preventHidingNextTooltip = true;

    public void HandleOnBackButtonPressed() => HideCurrentTooltips(true);
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => true;
    public bool IsSameTooltipShowing(SceneObject source) => source != null && _currentSource == source;
    public bool IsAnyTooltipOpen() => _currentTooltips.Count > 0;
    public void AddTooltipClosedOnceListener(Action callback) => OnTooltipsClosedOnceCallbacks.Add(callback);

    public void HideCurrentTooltips(bool invokeOnTooltipsClosedOnceCallbacks)
    {
        if (Globals.ApplicationQuit) return;
        if (_preventHidingNextTooltip)
        {
            _preventHidingNextTooltip = false;
            return;
        }
        while (_currentTooltips.TryPop(out var tooltip))
        {
            if (_currentSource != null && _currentSource.Get<CallbackGameObject>() is { } watcher) watcher.OnDisableCallback -= HideAll;
            _currentSource = null;
            _backButtonManager?.Unregister(this);
            EngineObject.Destroy(tooltip.SceneObject);
        }
        if (!invokeOnTooltipsClosedOnceCallbacks) return;
        Action[] listeners = [.. OnTooltipsClosedOnceCallbacks];
        OnTooltipsClosedOnceCallbacks.Clear();
        foreach (var listener in listeners) listener();
    }

    public void ShowDynamicTooltip(SceneObject source, ArrowPosition arrowPosition, DynamicTooltipDefinition definition, bool replaceExistingTooltip)
    {
        if (replaceExistingTooltip && ClosesTooltipOf(source, tellListeners: false) || source?.Get<RectTransform>() is not { } place) return;
        _currentSource = source;
        (source.Get<CallbackGameObject>() ?? source.Add<CallbackGameObject>()).OnDisableCallback += HideAll;
        var tooltip = Shape.New<RectTransform>("Tooltip", "", this).SceneObject.Add<DynamicTooltip>();
        _currentTooltips.Push(tooltip);
        tooltip.Show(definition);
        tooltip.PlaceBeside(place, arrowPosition);
        _wasShownThisFrame = true;
        _backButtonManager?.Register(this);
    }

    public void ShowBattlePreviewPopup_EnemyInfo(SceneObject source, IUnitModel unit, int? killPointAmount)
    {
        if (ClosesTooltipOf(source, tellListeners: true)) return;
        var stats = unit.GetStats();
        DynamicTooltipDefinition definition = new DynamicTooltipDefinition()
            .AddTitle(KalnLocalization.Units.UnitShortNameTerm(unit.Id)).AddSeparator()
            .Add(Stat("UI/Unit_Health", stats.Health)).Add(Stat("UI/Unit_FixedArmor", stats.FixedArmor)).Add(Stat("UI/Unit_Damage", stats.Damage)).Add(Stat("UI/Unit_Movement", stats.Movement))
            .Add(Stat("UI/Unit_Power", unit.GetPower()));
        if (killPointAmount is { } points) definition.Add(Stat("UI/LegendaryEvent_Killpoints_Title", points));
        ShowDynamicTooltip(source, ArrowPosition.Down, definition, false);

        static DynamicTooltipLeftMiddleRight Stat(string term, int value) => new(name => name.Term = term, null!, number => number.SetRawText(value), false);
    }

    public void ShowBattlePreviewPopup_Info(SceneObject source, ArrowPosition arrowPosition)
    {
        if (ClosesTooltipOf(source, tellListeners: true)) return;
        var definition = new DynamicTooltipDefinition().AddInfo("UI/BattlePreviewPopup_Info_Title").AddSeparator().Add(new DynamicTooltipDescription("UI/BattlePreviewPopup_Info_Description"));
        foreach (var (medal, term) in ((Medal, string)[])[(Medal.Bronze, "1Star"), (Medal.Silver, "2Stars"), (Medal.Gold, "3Stars")])
            definition.Add(new DynamicTooltipMedal(medal, GameMode.Campaign)).Add(new DynamicTooltipDescription("UI/BattlePreviewPopup_Info_" + term));
        ShowDynamicTooltip(source, arrowPosition, definition, true);
    }

    public void ShowHeroGrid(SceneObject source, ArrowPosition arrowPosition, UnitGridRow[] rows) =>
        ShowDynamicTooltip(source, arrowPosition, CreateHeroGridTooltipDefinition(rows), true);

    public DynamicTooltipDefinition CreateHeroGridTooltipDefinition(UnitGridRow[] rows)
    {
        DynamicTooltipDefinition definition = new();
        foreach (var row in rows)
            if (row.Units.Count > 0) definition.AddTitle(row.TitleCallback).AddSeparator().Add(new DynamicTooltipUnitGrid(row.Units));
        return definition;
    }

    public void ShowItemInfo(SceneObject source, ArrowPosition arrowPosition, IItemModel item)
    {
        if (item.StatsAsDictionary() is not { } stats) return;
        var definition = new DynamicTooltipDefinition().AddTitle($"Items/{item.ConfigId}_name").AddSeparator().Add(new DynamicTooltipDescription($"Items/{item.ConfigId}_Description")).AddSeparator();
        foreach (var (stat, value) in stats.Take(2)) definition.Add(new DynamicTooltipStat(new(stat, value)));
        ShowDynamicTooltip(source, arrowPosition, definition.AddSeparator().Add(new DynamicTooltipAllowedFactions(item.GetAllowedFactions())), true);
    }

    // Each text calls the caller's filler, which writes all texts: those of other rows go into a label that nobody sees.

    public void ShowTitle(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleCallback callback, bool useOldText) =>
        Show(anchor, arrowPosition, new DynamicTooltipTitle(title => callback(title), useOldText));

    public void ShowDescription(SceneObject anchor, ArrowPosition arrowPosition, ShowDescriptionCallback callback) =>
        Show(anchor, arrowPosition, new DynamicTooltipDescription(description => callback(description)));

    public void ShowTitle_InfoInTop(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleInfoCallback callback) =>
        Show(anchor, arrowPosition, Info(info => callback(Hidden, info)), Line, Title(title => callback(title, Hidden)));

    public void ShowTitleDescription(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleDescriptionCallback callback) =>
        Show(anchor, arrowPosition, Title(title => callback(title, Hidden)), Line, Description(description => callback(Hidden, description)));

    public void ShowTitleDescriptionText(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleDescriptionTextCallback callback) => Show(
        anchor, arrowPosition, Title(title => callback(title, Hidden, Hidden)), Line, Description(description => callback(Hidden, description, Hidden)), Line,
        Info(text => callback(Hidden, Hidden, text)));

    public void ShowTitleDescriptionText_InfoInTop(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleDescriptionTextInfoCallback callback) => Show(
        anchor, arrowPosition, Info(info => callback(Hidden, Hidden, Hidden, info)), Line, Title(title => callback(title, Hidden, Hidden, Hidden)), Line,
        Description(description => callback(Hidden, description, Hidden, Hidden)), Line, Info(text => callback(Hidden, Hidden, text, Hidden)));

    public void ShowTitleDescription_InfoInTop(SceneObject source, ArrowPosition arrowPosition, ShowTitleDescriptionInfoCallback callback) => Show(
        source, arrowPosition, Info(info => callback(Hidden, Hidden, info)), Line, Title(title => callback(title, Hidden, Hidden)), Line,
        Description(description => callback(Hidden, description, Hidden)));

    public void ShowTitleDescription_InfoInTopAndBottom(SceneObject source, ArrowPosition arrowPosition, ShowTitleDescriptionInfoInTopAndBottomCallback callback) => Show(
        source, arrowPosition, Info(top => callback(Hidden, Hidden, top, Hidden)), Line, Title(title => callback(title, Hidden, Hidden, Hidden)),
        Description(description => callback(Hidden, description, Hidden, Hidden)), Line, Info(bottom => callback(Hidden, Hidden, Hidden, bottom)));

    public void ShowDoubleTitleDescription(SceneObject source, ArrowPosition arrowPosition, ShowDoubleTitleDescriptionCallback callback) => Show(
        source, arrowPosition, Title(title => callback(title, Hidden, Hidden, Hidden)), Line, Description(description => callback(Hidden, description, Hidden, Hidden)), Space, Space,
        Title(title => callback(Hidden, Hidden, title, Hidden)), Line, Description(description => callback(Hidden, Hidden, Hidden, description)));

    protected override void OnCreated()
    {
        HiddenCallbackLocalize = Shape.New<Localize>("Hidden", "", this);
        HiddenCallbackLocalize.SceneObject.SetActive(false);
    }

    protected override void OnLateFrame()
    {
        if (!_preventHidingThisFrameBecauseOfTouch && !_wasShownThisFrame && Devices.Fingers.Any(finger => finger.Id != Finger.MiddleButton && finger.Phase == TouchPhase.Ended)) HideAll();
        _wasShownThisFrame = _preventHidingThisFrameBecauseOfTouch = false;
    }

    private static DynamicTooltipSeparator Line => new(DynamicTooltipSeparator.Style.Classic);
    private static DynamicTooltipSeparator Space => new(DynamicTooltipSeparator.Style.Invisible);
    private static DynamicTooltipTitle Title(Action<Localize> fill) => new(fill);
    private static DynamicTooltipDescription Description(Action<Localize> fill) => new(fill);
    private static DynamicTooltipInfo Info(Action<Localize> fill) => new(fill);
    private Localize Hidden => HiddenCallbackLocalize;

    private void Show(SceneObject anchor, ArrowPosition arrow, params IDynamicTooltipComponent[] rows) => ShowDynamicTooltip(anchor, arrow, new(rows), true);
    private void HideAll() => HideCurrentTooltips(true);

    /// <returns>Whether the open tooltip explained this very object, so that the tap only closes it.</returns>
    private bool ClosesTooltipOf(SceneObject source, bool tellListeners)
    {
        var isSame = IsSameTooltipShowing(source);
        HideCurrentTooltips(tellListeners);
        return isSame;
    }
}
