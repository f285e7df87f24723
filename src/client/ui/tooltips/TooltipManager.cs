using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <inheritdoc cref="ITooltipManager"/>
/// <remarks>Tooltips are closed when a finger is lifted anywhere except on the explained object, by the back button, and when the object disappears.</remarks>
public sealed class TooltipManager : Behaviour, ITooltipManager, IBackButtonControlled
{
    /// <summary>A titled row of portraits.</summary>
    public readonly record struct UnitGridRow(Action<Localize> TitleCallback, List<DynamicTooltipUnitGrid.UnitData> Units);

    /// <summary>The tooltips lie above tutorials, which darken everything else.</summary>
    private const int Order = KalnTutorialHud.Order + 1;

    /// <summary>Times in seconds. A slow frame counts less for a held finger, as the finger may have been lifted meanwhile.</summary>
    private const float Rest = 0.4f, Hold = 0.5f, LongestFrame = 0.1f;

    /// <summary>The open tooltips with the objects that they explain. A tooltip can contain objects that open another one on top of it.</summary>
    private readonly Stack<(DynamicTooltip Tooltip, SceneObject Source)> _currentTooltips = [];
    private readonly Stack<DynamicTooltip> _dynamicTooltipPool = [];
    private readonly List<Action> _onTooltipsClosedOnceCallbacks = [];
    private IBackButtonManager? _backButtonManager;
    private IWidgetPool _widgetPool = null!;
    private Localize _hiddenCallbackLocalize = null!;
    private Vector2 _lastMouseDown;

    /// <summary>How long a finger has stayed at its place; null when it has moved or has opened a tooltip.</summary>
    private float? _heldFor;
    private Vector2 _heldAt;

    /// <summary>The last position of the mouse, since when it rests there, and the tooltip that it has opened by that.</summary>
    private Vector2 _pointer;
    private double _restsSince;
    private readonly LastClick _click = new();
    private (Explanation? Where, DynamicTooltip? Tooltip) _rested;
    private bool _isHovering, _isOpenedByRest;
    private bool _wasShownThisFrame, _preventHidingThisFrameBecauseOfTouch, _preventHidingNextTooltip;

    public bool IsPopup => false;
    public bool ShouldBeAlwaysOnTop => false;

    /// <summary>Makes the manager on its own canvas, above all menus.</summary>
    /// <param name="widgetPool">The pool for the rows; null to make one.</param>
    public static TooltipManager Create(IBackButtonManager? backButtonManager, IWidgetPool? widgetPool = null)
    {
        var canvas = Pieces.Layer("Tooltips", Order);
        canvas.KeepAcrossScenes = true;
        canvas.Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        var manager = canvas.Add<TooltipManager>();
        (manager._backButtonManager, manager._widgetPool) = (backButtonManager, widgetPool ?? new WidgetPool());
        return manager;
    }

    /// <summary>The topmost tooltip; null when none is open.</summary>
    public DynamicTooltip? GetCurrentTooltip() => _currentTooltips.TryPeek(out var top) ? top.Tooltip : null;

    /// <summary>Keeps tooltips open in this frame, for objects whose own tap opens a tooltip or needs the open one.</summary>
    public void PreventHidingThisFrameBecauseOfTouch() => _preventHidingThisFrameBecauseOfTouch = true;

    /// <summary>Ignores the next request to close a tooltip.</summary>
    public void PreventHidingNextTooltip() => _preventHidingNextTooltip = true;

    public void HandleOnBackButtonPressed() => HideCurrentTooltips();
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => true;
    public bool IsSameTooltipShowing(SceneObject? source) => source != null && _currentTooltips.TryPeek(out var top) && top.Source == source;
    public bool IsAnyTooltipOpen() => _currentTooltips.Count > 0;
    public void AddTooltipClosedOnceListener(Action callback) => _onTooltipsClosedOnceCallbacks.Add(callback);
    public void HideCurrentTooltips() => HideCurrentTooltips(invokeOnTooltipsClosedOnceCallbacks: true);
    public void HideCurrentTooltips(bool invokeOnTooltipsClosedOnceCallbacks) => HideCurrentTooltips(null, null, invokeOnTooltipsClosedOnceCallbacks);
    public void HideCurrentTooltips(DynamicTooltip? untilExcluding, bool invokeOnTooltipsClosedOnceCallbacks) => HideCurrentTooltips(null, untilExcluding, invokeOnTooltipsClosedOnceCallbacks);

    /// <param name="untilIncluding">The last tooltip to close; null for all.</param>
    /// <param name="untilExcluding">The first tooltip that stays open; null for none.</param>
    public void HideCurrentTooltips(DynamicTooltip? untilIncluding, DynamicTooltip? untilExcluding, bool invokeOnTooltipsClosedOnceCallbacks)
    {
        if (Globals.ApplicationQuit) return;
        if (_preventHidingNextTooltip)
        {
            _preventHidingNextTooltip = false;
            return;
        }
        while (_currentTooltips.TryPeek(out var top) && top.Tooltip != untilExcluding)
        {
            _currentTooltips.Pop();
            if (top.Source != null && top.Source.Get<CallbackGameObject>() is { } watcher) watcher.OnDisableCallback -= HideCurrentTooltips;
            top.Tooltip.Hide();
            _dynamicTooltipPool.Push(top.Tooltip);
            if (top.Tooltip == untilIncluding) break;
        }
        if (!IsAnyTooltipOpen()) _backButtonManager?.Unregister(this);
        // After a tap within a lower tooltip that one stays open.
        else PreventHidingThisFrameBecauseOfTouch();
        if (!invokeOnTooltipsClosedOnceCallbacks) return;
        Action[] listeners = [.. _onTooltipsClosedOnceCallbacks];
        _onTooltipsClosedOnceCallbacks.Clear();
        foreach (var listener in listeners) listener();
    }

    public void ShowDynamicTooltip(SceneObject? source, ArrowPosition arrowPosition, DynamicTooltipDefinition definition, bool replaceExistingTooltip)
    {
        if (replaceExistingTooltip && ClosesTooltipOf(source, tellListeners: false) || source?.Get<RectTransform>() is not { } place) return;
        Open(source, place, place.OnScreen(), arrowPosition, definition, null);
    }

    public DynamicTooltip ShowDynamicTooltip(SceneObject source, Rect place, ArrowPosition arrowPosition, DynamicTooltipDefinition definition, Action<DynamicTooltip>? onHide)
    {
        HideCurrentTooltips(source.GetInParents<DynamicTooltip>(), invokeOnTooltipsClosedOnceCallbacks: false);
        return Open(source, null, place, arrowPosition, definition, onHide);
    }

    public void ShowBattlePreviewPopup_EnemyInfo(SceneObject source, IUnitModel unit, int? killPointAmount)
    {
        if (ClosesTooltipOf(source, tellListeners: true)) return;
        var rows = new DynamicTooltipDefinition().AddTitle(KalnLocalization.Units.UnitShortNameTerm(unit.Id)).AddStrength(unit).AddSeparator().AddUnit(unit, describesTraits: true);
        if (killPointAmount is { } points) rows.AddSeparator().AddDescription(text => text.Show("UI/LegendaryEvent_Killpoints_Enemy", ("AMOUNT", points)));
        ShowDynamicTooltip(source, ArrowPosition.Down, rows, false);
    }

    public void ShowBattlePreviewPopup_Info(SceneObject source, ArrowPosition arrowPosition)
    {
        if (ClosesTooltipOf(source, tellListeners: true)) return;
        ShowDynamicTooltip(source, arrowPosition, AddStars(
            new DynamicTooltipDefinition().AddInfo("UI/BattlePreviewPopup_Info_Title").AddSeparator().Add(new DynamicTooltipDescription("UI/BattlePreviewPopup_Info_Description")),
            (text, stars) => text.Show("UI/BattlePreviewPopup_Info_" + stars)), true);
    }

    public void ShowCampaignEventBattlePreviewPopup_Info(
        SceneObject source, ArrowPosition arrowPosition, CampaignEventsProgressPointsConfigEntryDto pointsConfig, CampaignBattleType battleType)
    {
        if (ClosesTooltipOf(source, tellListeners: true)) return;
        const string Ce = "CampaignEvents/Ce_BPP_Tooltip_Info_";
        var isChallenge = battleType == CampaignBattleType.challenge;
        var rows = new DynamicTooltipDefinition().AddInfo(Ce + (isChallenge ? "ChallengeBattle_Header" : "NormalBattle_Header")).AddSeparator()
            .AddDescription(text => text.Show(Ce + (isChallenge ? "Challenge_Description" : "NormalBattle_Description"), ("AMOUNT", pointsConfig.@base)));
        ShowDynamicTooltip(source, arrowPosition, AddStars(rows, (text, stars) =>
            text.Show(Ce + stars, ("AMOUNT", stars switch { "1Star" => pointsConfig.star1, "2Stars" => pointsConfig.star2, _ => pointsConfig.star3 }))), true);
    }

    /// <summary>Adds a row for each number of stars with its condition.</summary>
    private static DynamicTooltipDefinition AddStars(DynamicTooltipDefinition rows, Action<Localize, string> describe)
    {
        foreach (var (medal, stars) in ((Medal, string)[])[(Medal.Bronze, "1Star"), (Medal.Silver, "2Stars"), (Medal.Gold, "3Stars")])
            rows.Add(new DynamicTooltipMedal(medal, GameMode.Campaign)).AddDescription(text => describe(text, stars));
        return rows;
    }

    public void ShowWaveInfo(SceneObject source, ArrowPosition arrowPosition, WaveState waveState)
    {
        if (!ClosesTooltipOf(source, tellListeners: true)) ShowDynamicTooltip(source, arrowPosition, new(new DynamicTooltipWave(waveState)), false);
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
        Show(
            source, arrowPosition,
            [
                Title(title => KalnLocalization.Tooltips.Reward_Item(title, null, item.ConfigId, item.Rarity(), item.ItemType())), Line,
                Description(description => KalnLocalization.Tooltips.Reward_Item(null, description, item.ConfigId, item.Rarity(), item.ItemType())),
                new DynamicTooltipDescription($"Items/{item.ConfigId.GetStringValue()}_Description"),
                .. Stats([.. stats.Take(2).Select(it => (StatData?)new StatData(it.Key, it.Value))]), Line, new DynamicTooltipAllowedFactions(item.GetAllowedFactions()),
            ]);
    }

    // These methods use the caller's callback for each of their texts. As it always fills all labels, those of the other texts are written to a hidden one.

    public void ShowTitle(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleCallback callback, bool useOldText) =>
        Show(anchor, arrowPosition, new DynamicTooltipTitle(title => callback(title), useOldText));

    public void ShowDescription(SceneObject anchor, ArrowPosition arrowPosition, ShowDescriptionCallback callback) =>
        Show(anchor, arrowPosition, new DynamicTooltipDescription(description => callback(description)));

    public void ShowTitle_InfoInTop(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleInfoCallback callback) =>
        Show(anchor, arrowPosition, Info(info => callback(Hidden, info)), Line, Title(title => callback(title, Hidden)));

    public void ShowTitleDescription(SceneObject anchor, ArrowPosition arrowPosition, ShowTitleDescriptionCallback? callback) =>
        Show(anchor, arrowPosition, Title(title => callback!(title, Hidden)), Line, Description(description => callback!(Hidden, description)));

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

    public void ShowTitleDescriptionStatStat(SceneObject source, ArrowPosition arrowPosition, StatData stat1, StatData? stat2, ShowTitleDescriptionCallback callback) => Show(
        source, arrowPosition, [Title(title => callback(title, Hidden)), Line, Description(description => callback(Hidden, description)), .. Stats(stat1, stat2)]);

    public void ShowTitleDescriptionInfoStatStat(SceneObject source, ArrowPosition arrowPosition, StatData stat1, StatData? stat2, ShowTitleDescriptionInfoCallback callback) => Show(
        source, arrowPosition,
        [
            Info(info => callback(Hidden, Hidden, info)), Line, Title(title => callback(title, Hidden, Hidden)), Line, Description(description => callback(Hidden, description, Hidden)), .. Stats(stat1, stat2),
        ]);

    protected override void OnCreated()
    {
        _hiddenCallbackLocalize = Shape.New<Localize>("Hidden", "", this);
        _hiddenCallbackLocalize.SceneObject.SetActive(false);
        // The manager is made for each scene, while the mouse already has a position.
        _pointer = Devices.Pointer;
    }

    /// <summary>Opens the explanation of the object on which the mouse rests, until the mouse leaves it.</summary>
    private void FollowPointer()
    {
        var at = Devices.Pointer;
        // Scrolling closes the tooltip, unless its own rows are scrolled: it would otherwise move with the list or catch the wheel.
        if (Devices.Scroll != default && GetCurrentTooltip() is { } passed && !(passed.HasMoreRows && passed.Covers(at)))
        {
            HideCurrentTooltips(invokeOnTooltipsClosedOnceCallbacks: true);
            _rested = default;
        }
        if (_click.IsStill()) _pointer = at;
        // A tooltip that the mouse has opened lets taps through, unless it can be scrolled or has links.
        if (_rested.Tooltip is { } card && card == GetCurrentTooltip()) (card.TakesTaps, card.IsSolid) = (card.HasMore, card.Scrolls);
        if (Devices.Fingers.Count > 0)
        {
            // A tap closes such a tooltip, and can open one that stays. After a tap on the tooltip itself it stays open.
            _isHovering = false;
            if (_rested.Tooltip is { } read && read == GetCurrentTooltip() && EventRouter.RaycastAll(at).Exists(hit => hit.GetInParents<BaseTooltip>() == read))
            {
                _rested = default;
                _backButtonManager?.Register(this);
            }
            else EndRest();
            ReadHeld(at);
        }
        else if (at != _pointer)
        {
            (_isHovering, _restsSince) = (true, Clock.RealNow);
            // A mouse on its way to a gold button closes the tooltip that covers it.
            if (_rested is ({ } where, { } tooltip) && (IsGone(where) || !(where.IsAt?.Invoke(at) ?? where.RectTransform.OnScreen().Contains(at)) && (!tooltip.HasMore || !tooltip.IsNear(at) || GoldButton.IsAt(at)))) EndRest();
        }
        _pointer = at;
        if (!_isHovering || Clock.RealNow < _restsSince + Rest) return;
        _isHovering = false;
        // An object that has appeared below a resting mouse is not explained.
        if (IsAnyTooltipOpen() || !(EventRouter.RaycastAll(at) is [var top, ..] && Explanation.Of(top) is { } explanation) || explanation.Since >= _restsSince) return;
        _isOpenedByRest = true;
        explanation.ShowAtRest();
        _isOpenedByRest = false;
        if (GetCurrentTooltip() is not { } opened) return;
        _rested = (explanation, opened);
        (opened.TakesTaps, opened.IsSolid) = (opened.HasMore, opened.Scrolls);
    }

    /// <summary>Opens the explanation of the object on which a finger stays, until it is lifted.</summary>
    private void ReadHeld(Vector2 at)
    {
        if (Devices.Fingers is not [{ Phase: not TouchPhase.Ended } finger])
        {
            _heldFor = null;
            return;
        }
        if (finger.Phase == TouchPhase.Began) (_heldFor, _heldAt) = (0, at);
        else if (Vector2.Distance(at, _heldAt) > LastClick.Trembling) _heldFor = null;
        else _heldFor += MathF.Min(Clock.RealDelta, LongestFrame);
        if (!(_heldFor >= Hold)) return;
        _heldFor = null;
        if (_currentTooltips.Any(it => it.Tooltip.Covers(at)) || !(EventRouter.RaycastAll(at) is [var top, ..] && Explanation.Of(top) is { } explanation)
            || explanation is { OpensByTap: false, OpensByHold: false }) return;
        // The open tooltips belong to another object.
        if (IsAnyTooltipOpen()) HideCurrentTooltips(invokeOnTooltipsClosedOnceCallbacks: true);
        explanation.ShowAtRest();
        // If no tooltip was opened, lifting the finger still counts as a tap.
        if (explanation.OpensByHold && IsAnyTooltipOpen()) EventRouter.ForgetClicks();
    }

    /// <summary>Whether the explained object has disappeared: it was closed by a key, or it was returned to its pool.</summary>
    private static bool IsGone(Explanation it) => it == null || it.SceneObject.GetInParents<Canvas>(true) == null;

    private void EndRest()
    {
        if (_rested.Tooltip != null && _rested.Tooltip == GetCurrentTooltip()) HideCurrentTooltips(invokeOnTooltipsClosedOnceCallbacks: true);
        _rested = default;
    }

    /// <summary>The next tap closes the tooltips and also has its usual effect. A tap on a lower tooltip closes only those above it.</summary>
    protected override void OnLateFrame()
    {
        FollowPointer();
        foreach (var finger in Devices.Fingers)
        {
            if (finger.Id == Finger.MiddleButton) continue;
            if (finger.Phase == TouchPhase.Began) _lastMouseDown = finger.Position;
            else if (finger.Phase == TouchPhase.Ended && !_preventHidingThisFrameBecauseOfTouch && !_wasShownThisFrame
                && GetCurrentTooltip()?.PreventMouseUpFromClosing(_lastMouseDown, finger.Position) != true)
            {
                var tapped = _currentTooltips.FirstOrDefault(it => it.Tooltip.Covers(finger.Position)).Tooltip;
                HideCurrentTooltips(tapped == GetCurrentTooltip() ? null : tapped, invokeOnTooltipsClosedOnceCallbacks: true);
            }
        }
        _wasShownThisFrame = _preventHidingThisFrameBecauseOfTouch = false;
    }

    private DynamicTooltip Open(SceneObject source, RectTransform? follow, Rect place, ArrowPosition arrowPosition, DynamicTooltipDefinition definition, Action<DynamicTooltip>? onHide)
    {
        source.GetOrAddComponent<CallbackGameObject>().OnDisableCallback += HideCurrentTooltips;
        if (!_dynamicTooltipPool.TryPop(out var tooltip))
        {
            tooltip = Shape.New<RectTransform>("Tooltip", "", this).SceneObject.Add<DynamicTooltip>();
            tooltip.Init(_widgetPool, this);
        }
        _currentTooltips.Push((tooltip, source));
        tooltip.Transform.SiblingIndex = Transform.ChildCount - 1;
        (tooltip.TakesTaps, tooltip.IsSolid) = (true, true);
        tooltip.Show(definition, onHide);
        tooltip.Show(follow, place, arrowPosition);
        _wasShownThisFrame = true;
        // A tooltip that a resting mouse has opened does not catch the back button.
        if (!_isOpenedByRest) _backButtonManager?.Register(this);
        return tooltip;
    }

    private static DynamicTooltipSeparator Line => new(DynamicTooltipSeparator.Style.Classic);
    private static DynamicTooltipSeparator Space => new(DynamicTooltipSeparator.Style.Invisible);
    private static DynamicTooltipTitle Title(Action<Localize> fill) => new(fill);
    private static DynamicTooltipDescription Description(Action<Localize> fill) => new(fill);
    private static DynamicTooltipInfo Info(Action<Localize> fill) => new(fill);
    private static IEnumerable<IDynamicTooltipComponent> Stats(params StatData?[] stats) => stats.OfType<StatData>().Select(stat => new DynamicTooltipStat(stat));
    private Localize Hidden => _hiddenCallbackLocalize;

    private void Show(SceneObject anchor, ArrowPosition arrow, params IDynamicTooltipComponent[] rows) => ShowDynamicTooltip(anchor, arrow, new(rows), true);

    /// <returns>Whether a tooltip of the same object was open, so that the tap only closes it. Tooltips on top of it are closed as well.</returns>
    private bool ClosesTooltipOf(SceneObject? source, bool tellListeners)
    {
        var isSame = source != null && _currentTooltips.Any(it => it.Source == source);
        HideCurrentTooltips(source == null ? null : source.GetInParents<DynamicTooltip>(), tellListeners);
        return isSame;
    }
}
