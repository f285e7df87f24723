/*
 * Draws one side's zones as a landscape with a widget over each, and turns taps into choosing,
 * opening, swapping or targeting. Show sets the side and resets the choice and both modes. Fill
 * then reads the war's current state: it describes each zone to its widget, puts up the buildings,
 * fills the card of the chosen zone from that widget's data and has BuildLand lay the roads.
 * OnLateFrame keeps the widgets above their buildings while the camera scrolls or the window
 * changes its shape. One index, from 0 to 14, addresses a zone in the war, its widget, its
 * building and its place on the land.
 */
using Art;
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<GuildWarsWarView> guildWarsWarView => field ??= Create<GuildWarsWarView>();
}

/// <summary>The zones of one side as a country: those in front are nearest. A tap tells about a zone, and the button leads there. Leaders move zones and set the guild's target.</summary>
public sealed class GuildWarsWarView : AGuildWarsFieldView
{
    internal const string ZoneButtonName = "OpenZone";
    /// <summary>
    /// The index counts along a row first: index 7 is column 1 of row 2, and row 0 is the front.
    /// </summary>
    private const int Columns = 3, Rows = 5;
    private const float ZoneSize = 3.1f, ShadeHeight = 430, Faint = 0.5f;

    private readonly List<GuildWarsWarZoneWidget> _zones = [];
    /// <summary>
    /// What stands at each place now. ShowBuilding compares with it, so that a refresh does not
    /// build the same thing again.
    /// </summary>
    private readonly (string? Kind, FrontLineAffiliation Side, SceneObject? Building)[] _buildings = new (string?, FrontLineAffiliation, SceneObject?)[Columns * Rows];
    /// <summary>
    /// Between taps this holds at most one index, since the second one triggers the swap and
    /// empties the list.
    /// </summary>
    private readonly List<int> _toSwap = [];
    private PageStage _stage = null!;
    private HitArea _map = null!;
    private GuildWarsCamera _camera = null!;
    /// <summary>
    /// Null until the art for the roads has been prepared, and again while new roads are awaited.
    /// </summary>
    private SceneObject? _land;
    /// <summary>
    /// What the land was last built for: one digit per zone, 1 where roads are open, and the shape
    /// of the window. Open starts as null, which equals no such text, so the first call builds the
    /// roads.
    /// </summary>
    private (string Open, bool IsWide) _shown;
    /// <summary>
    /// Below 0 nothing has been chosen yet, and the next Fill picks a zone.
    /// </summary>
    private int _chosen = -1;
    /// <summary>
    /// While one of these is set, a tap on a zone no longer chooses or opens it. Show ends both
    /// modes, and so does Fill for a player who is not an admin.
    /// </summary>
    private bool _isMovingZones, _isSettingTarget;

    private HorizontalLayout _scores = null!, _ways = null!;
    private GuildWarsVsWidget _vs = null!;
    private GuildWarsTimer _phase = null!;
    private GuildWarsAttemptsWidget _attempts = null!;
    private Fact _heroes = null!, _enlisted = null!;
    private Button _other = null!, _move = null!, _target = null!, _act = null!;
    private TextLabel _actText = null!, _name = null!, _about = null!;
    private Image _sign = null!, _mode = null!;
    private GuildWarsSwitchPlayerWidget _switchPlayer = null!;
    private GuildWarsEnlistmentBannerWidget _enlistmentBanner = null!;

    protected override bool IsOpen => true;
    /// <summary>
    /// False without a war. Without a role it is false too, since a comparison with null does not
    /// hold.
    /// </summary>
    private bool IsAdmin => Current.War is { } war && Player.guildProgression.GetMyGuildMember()?.role >= war.GetMinimumAdminRole();

    /// <summary>An enemy is there only once the war has begun.</summary>
    /// <param name="chosen">The zone that the player comes back from; none for the one that matters most.</param>
    public void Show(FrontLineAffiliation side, int chosen = -1)
    {
        var (war, status) = Current;
        // The second condition binds more tightly: no war at all, or the enemy's side during
        // preparation. Both lead away before any state of the page has changed.
        if (war == null || status == GuildWarsStatus.Preparation && side == FrontLineAffiliation.Enemy)
        {
            ViewCommandExecutor.ToGuildWars(true);
            return;
        }
        KalnViewLogger.AddBreadcrumb(LogTopic.GuildWars, "Showing WarView: {0}", side);
        // This has to be read before the side is assigned and the page shown, or the comparison
        // would find no change. A page that was hidden does not turn.
        var isOtherSide = !IsHidden() && Side != side;
        (Side, Phase, _chosen, _isMovingZones, _isSettingTarget) = (side, status, chosen, false, false);
        _toSwap.Clear();
        // Moving a player to another place belongs to the preparation, where IsFree can offer one.
        // A move still pending when the war has begun is dropped.
        if (status == GuildWarsStatus.War) War.ClearSwitchPlayerData();
        Show();
        if (isOtherSide) _map.Turn(isForward: side == FrontLineAffiliation.Enemy);
        StartTutorial();
    }

    /// <summary>What matters most to the player and has not been told yet.</summary>
    private void StartTutorial()
    {
        var (war, status) = Current;
        if (war == null || Globals.Get()?.globalValues?.guildWarsTutorialIds is not { } ids) return;
        // Listed by precedence. In preparation a player without a zone gets the one about
        // enlisting, others the one about finishing it, and admins the one about swapping after
        // that. In the war there are some for the enemy's side and none for the own.
        string?[] due = status == GuildWarsStatus.Preparation ? [war.GetMyWarZone() == null ? ids.enlist : ids.finishEnlisting, IsAdmin ? ids.swapMembers : null]
            : Side == FrontLineAffiliation.Enemy ? [IsAdmin ? ids.priorityZones : null, Player.GuildWarPhaseProgression.IsEnlisted() ? ids.attackScreen : null] : [];
        // Exists stops at the first tutorial that really starts, so one call starts one at most.
        // Empty ids and those that do not start are passed over, and without a starter nothing
        // happens.
        _ = Array.Exists(due, id => !string.IsNullOrEmpty(id) && Menus.TutorialStarter?.TryStartTutorial(id) == true);
    }

    public override void HandleOnBackButtonPressed()
    {
        // A pending move of a player ends here, or it would still be waiting on the next visit.
        War.ClearSwitchPlayerData();
        Menus.navigation.LeadBack(() => ViewCommandExecutor.ToGuildWars(true));
    }

    protected override void OnShown() => _camera.Return();

    protected override void OnWarChanged()
    {
        base.OnWarChanged();
        // The player may have been promoted, or given a place.
        StartTutorial();
    }

    protected override void HideInternal()
    {
        _vs.Hide();
        base.HideInternal();
    }

    protected override PageStage BuildStage() => _stage = PageStage.Open(Head, CampaignLand.Mood, CampaignLand.Ambient);

    protected override void Build()
    {
        // The map goes to the bottom of the page, so that head and body receive their taps before
        // it does.
        _map = Shape.New<HitArea>("Map", "", this).Stretch();
        _map.Transform.SiblingIndex = 0;
        // The camera keeps this stage, so BuildStage has to run before Build.
        _camera = GuildWarsCamera.Create(_map, _stage);
        // The widgets are made once, in the order of the zones' indices, and Fill hides those
        // without a zone.
        for (var i = 0; i < Columns * Rows; i++) _zones.Add(GuildWarsWarZoneWidget.Create(_map, HandleOnZoneTapped));
        // Those in front lie over those behind.
        foreach (var zone in _zones) zone.Transform.SiblingIndex = 0;
        // Put at index 0 after the map was, the shade ends up below it. It darkens the landscape
        // under the uppermost 430 units but not the zones' widgets.
        var shade = Parts.Shade("up", "night/92", this).RectTransform;
        (shade.AnchorMin, shade.OffsetMin, shade.Transform.SiblingIndex) = (new(0, 1), new(0, -ShadeHeight), 0);
        // Frames the map while a mode is on. It covers the zones, so it must let their taps
        // through.
        _mode = Shape.New<Image>("Mode", "frame.legendary", _map);
        _mode.RaycastTarget = false;

        var top = Stack(Head, 12);
        _scores = Row(top);
        _scores.ChildAlignment = Align.MiddleCenter;
        _vs = GuildWarsVsWidget.Create(_scores, 800);
        _vs._widgetPool = WidgetPool;
        var facts = Row(top, 12);
        facts.ChildAlignment = Align.MiddleCenter;
        _enlisted = Fact.Create("people", "own+35", facts);
        _phase = GuildWarsTimer.Create(facts);
        _attempts = GuildWarsAttemptsWidget.Create(facts);
        _heroes = Fact.Create("people", "own+35", facts, it =>
        {
            // The fact is faint while a target is set, and does not react either.
            if (_isSettingTarget) return;
            TooltipManager?.ShowCharacterRestrictionForGuildWars(it, Player.GuildWarPhaseProgression.GetExhaustedUnits(), Player.UnitProgression);
            _heroes.IsLit = true;
            TooltipManager?.AddTooltipClosedOnceListener(() =>
            {
                // The tooltip may close after the page and this fact are gone.
                if (_heroes != null) _heroes.IsLit = false;
            });
        });
        var ways = _ways = Row(top, 12);
        ways.ChildAlignment = Align.MiddleCenter;
        _other = Act("UI/GuildWars_WarView_GoToDefense_Button", "button", ways, () => Show(Side.GetOpposite()), "swap");
        _target = Act("UI/GuildWars_Target_Edit", "button", ways, HandleOnTargetEditClicked, "target");
        _move = Act("UI/GuildWars_Defense_EnableEdit_Button", "button", ways, HandleOnEditClicked, "swap");
        ImprovementWidget.SetUp(_target, Player.ImprovementCalculator.GetForGuildWarTargetEditButton, showNumber: false);
        // The war is fetched when the banner asks for it, because the one from the time of
        // building may be outdated by then.
        _enlistmentBanner = GuildWarsEnlistmentBannerWidget.Create(top, () => Current.War);
        Connection = GuildWarsCommandHelper.AddOfflineSign(top);
        _switchPlayer = GuildWarsSwitchPlayerWidget.Create(this, top, StopSwitching);

        var row = Row(Body);
        row.ChildAlignment = Align.LowerRight;
        var card = Row(row, 20, "sheet");
        (card.Padding, card.ChildAlignment) = (new(30, 24, 22, 22), Align.MiddleLeft);
        card.SceneObject.Add<LayoutElement>().PreferredWidth = PageLayout.Width;
        var plate = Parts.Picture(null, card, Align.MiddleCenter, 0, 0, 110, 97).Flow();
        plate.Style("plate");
        _sign = Sign("shield", "text", plate, Align.MiddleCenter, 0, 2, 56);
        var words = Stack(card, 4).Grow();
        _name = Text("", "title", words);
        _about = Text("", "body", words).In("muted+30");
        _act = Act("UI/GuildWars_WarView_GoToAttack_Button", "button.primary", card, OpenChosen).Main();
        _act.Size(320, 124);
        _act.SceneObject.Name = ZoneButtonName;
        _actText = _act.GetInChildren<TextLabel>(inactive: true)[0];
    }

    protected override void Fill()
    {
        var (war, status) = Current;
        // Without a war the page keeps what it last showed.
        if (war == null) return;
        var (isEnemy, isWar, isAdmin) = (Side == FrontLineAffiliation.Enemy, status == GuildWarsStatus.War, IsAdmin);
        if (!isAdmin)
        {
            // Whoever loses the role meanwhile has no button to end it.
            (_isMovingZones, _isSettingTarget) = (false, false);
            _toSwap.Clear();
        }
        _vs.SceneObject.SetActive(isWar);
        if (isWar)
        {
            _vs.Show(GuildWarsCommandHelper.CreateVsData(war, ViewCommandExecutor, TooltipManager, isUpdate: true));
            _vs.EnableWipeOutView();
        }
        _enlisted.SceneObject.SetActive(!isWar);
        var (enlisted, all) = GuildWarsCommandHelper.GetEnlistedMemberCounts(war);
        _enlisted.Say(false, text => KalnLocalization.GuildWars.PreparationPhase_EnlistedMembers(text, enlisted, all));
        _phase.Show(war.GetTimeLeft(), status, Player.TimeSource, HandleOnGuildWarsStateChanged);
        _attempts.SceneObject.SetActive(isEnemy);
        _attempts.Show(GuildWarsCommandHelper.CreateAttemptsData(war));
        _heroes.SceneObject.SetActive(isEnemy);
        // The heroes are counted just for the enemy's side, where the fact is visible.
        if (isEnemy) _heroes.Say(false, Numbers.Write(Player.GuildWarPhaseProgression.GetUsableAndExhaustedUnits(includeMachinesOfWar: true).Usable.Count));
        // Whoever sets the target does not fight meanwhile.
        _heroes.GetOrAddComponent<CanvasGroup>().Alpha = _isSettingTarget ? Faint : 1;

        _other.SceneObject.SetActive(isWar);
        // It bears the colour of the side that it leads to.
        _other.Style(isEnemy ? "button.green" : "button.red");
        _other.GetInChildren<TextLabel>(inactive: true)[0].Say(KalnLocalization.GuildWars.WarView_GoToAttack_Button, Side.GetOpposite());
        _target.SceneObject.SetActive(isEnemy && isAdmin);
        _target.Style(_isSettingTarget ? "button.chosen" : "button");
        // Hidden while a player is being moved, so that a tap on a zone cannot mean both. It needs
        // an admin and a war that has not begun.
        _move.SceneObject.SetActive(!isWar && isAdmin && War.GetSwitchPlayerData() == null);
        _move.Style(_isMovingZones ? "button.turquoise" : "button.green");
        _move.GetInChildren<TextLabel>(inactive: true)[0].Say(KalnLocalization.GuildWars.Defense_EditButton, _isMovingZones);
        // Taps on zones mean something else then.
        _mode.SceneObject.SetActive(_isMovingZones || _isSettingTarget);
        _enlistmentBanner.Show(GuildWarsCommandHelper.CreateEnlistmentData(war));
        _switchPlayer.Show(War.GetSwitchPlayerData(), KalnLocalization.GuildWars.WarZone_SwitchPlayer);

        // Picked once and then kept, so that a change in the war does not move the player's
        // choice. It has to happen before the loop, which marks the chosen zone, and before
        // ShowCard, which uses it as an index.
        if (_chosen < 0) _chosen = ChooseZone(war);
        // Elsewhere the list stays empty, so no zone of the own side is marked as a target.
        var targets = isEnemy && isWar ? Player.GuildWarPhaseProgression.GetTargets() : [];
        for (var i = 0; i < _zones.Count; i++)
        {
            // The war may have no zone at this index. Its widget is then hidden and its building
            // removed.
            var zone = war.GetWarZone(Side, i);
            _zones[i].SceneObject.SetActive(zone != null);
            if (zone != null) _zones[i].Show(Describe(war, zone, targets, isChosen: _isMovingZones ? _toSwap.Contains(i) : i == _chosen));
            // Reads the data that Show has just given to the widget, so it has to come after it.
            ShowBuilding(i, zone == null ? null : _zones[i].Data.Building);
        }
        // This also depends on the loop, as the card is filled from the data of the chosen widget.
        ShowCard(war, status);
        BuildLand(war);
    }

    private GuildWarsWarZoneWidget.ViewData Describe(IGuildWarsSharedState war, WarZoneDto zone, List<GuildWarTargetDto> targets, bool isChosen)
    {
        // Null if the player is no member. The test for an occupant below then keeps empty parts
        // from counting as the player's own, since null would equal null.
        var me = Player.guildProgression.GetMyGuildMember()?.UserId;
        // Nobody knows who stands in a hidden one, or whether they fight.
        List<IReadOnlyList<GuildWarsSlotStatusesWidget.LineUpState>> lineUps =
            [.. Enumerable.Range(0, 2).Select(part => zone.revealed ? GuildWarsCommandHelper.CreateSlotStatusData(zone, part, war) : [])];
        // A hidden zone gives away no look, ability or buffs, and its two empty halves can't show
        // an attack. Each buff counts at least once: amounts of 0, 1 and 3 add up to 5.
        return new(
            zone.zoneId, zone.revealed ? war.GetWarZoneConfig(zone.warZoneType ?? default)?.visualId : null, Side, zone.revealed, zone.IsDefeated(),
            IsMine: Side == FrontLineAffiliation.Friendly && zone.GetParts().Any(part => part.occupiedByUserId != null && part.occupiedByUserId == me), IsFree(war, zone),
            IsTarget: targets.Exists(target => target.zoneId == zone.zoneId),
            IsUnderAttack: lineUps.Exists(half => half.Contains(GuildWarsSlotStatusesWidget.LineUpState.Attacked)), lineUps, isChosen, Gives: zone.revealed ? war.GetActiveSourceBuff(zone.zoneId)?.triggeredAbilityType : null,
            Buffs: zone.revealed ? war.GetActiveBuffs(zone.zoneId).Sum(buff => Math.Max(1, buff.buffAmount)) : 0, Points: war.GetScoreForWarZoneDefeat(zone.warZoneType ?? default));
    }

    /// <summary>For the player, or for whoever is to move.</summary>
    private bool IsFree(IGuildWarsSharedState war, WarZoneDto zone) =>
        Side == FrontLineAffiliation.Friendly && war is IGuildWarPreparationPhaseProgression && (War.GetSwitchPlayerData() != null || war.GetMyWarZone() == null) && zone.GetParts().Any(part => !part.IsOccupied());

    /// <summary>The guild's target, the player's own zone or a free one, or else the first that stands.</summary>
    private int ChooseZone(IGuildWarsSharedState war)
    {
        // On the own side this goes before everything else, also during the war.
        if (Side == FrontLineAffiliation.Friendly && war.GetMyWarZone() is { } own) return own.FlatIndex;
        var targets = war is IGuildWarPhaseProgression fight && Side == FrontLineAffiliation.Enemy ? fight.GetTargets() : [];
        // A hidden zone does not count as standing, since the card could offer no button for it.
        bool Stands(int index) => war.GetWarZone(Side, index) is { revealed: true } zone && !zone.IsDefeated();
        var all = Enumerable.Range(0, _zones.Count);
        var free = all.Where(index => war.GetWarZone(Side, index) is { } zone && IsFree(war, zone));
        // Free zones come first, then targets that stand, then all that stand, each group from the
        // front. On the enemy's side none is free: if 3 and 7 stand and 7 is the target, the
        // result is 7, and without a target 3. If nothing fits, it is 0.
        return free.Concat(all.Where(index => Stands(index) && targets.Exists(target => target.zoneId == war.GetWarZone(Side, index)!.zoneId))).Concat(all.Where(Stands)).FirstOrDefault();
    }

    private void ShowCard(IGuildWarsSharedState war, GuildWarsStatus status)
    {
        var zone = war.GetWarZone(Side, _chosen);
        var data = _zones[_chosen].Data;
        _sign.Sprite = Theme.Icon(GuildWarsWarZoneWidget.SignOf(data.VisualId));
        _name.Say(data.VisualId is { } id ? KalnLocalization.GuildWars.WarZoneNameTerm(id) : TermOf(KalnLocalization.GuildWars.WarZoneHidden));
        if (!data.IsRevealed) _about.Say(KalnLocalization.GuildWars.WarZone_Hidden_Flyout);
        else if (data.IsDefeated) _about.Say(KalnLocalization.GuildWars.WarZoneDestroyed);
        else
        {
            // Free places matter only while players can still enlist. During the war this is 0,
            // and Tell leaves the sentence out.
            var free = status == GuildWarsStatus.Preparation ? zone!.GetParts().Count(part => !part.IsOccupied()) : 0;
            _about.Say(() => string.Join(" · ", Tell(data, free)));
        }
        // A hidden zone can't be opened here, just as a second tap on it does not open it.
        _act.SceneObject.SetActive(data.IsRevealed && !_isMovingZones && !_isSettingTarget);
        var onlyWatches = GuildWarsCommandHelper.OnlyWatches(war);
        _act.Invite(!onlyWatches);
        // The cases are tested in this order because they overlap: while a player is being moved,
        // a zone with room counts as free too, but the button shall say that one looks at it. A
        // defeated enemy zone matches none of the earlier cases and can just be looked at.
        _actText.Say(Side == FrontLineAffiliation.Enemy && !data.IsDefeated && !onlyWatches ? "UI/GuildWars_WarView_GoToAttack_Button"
            : War.GetSwitchPlayerData() != null ? "UI/GuildWars_WarZone_Look" : data.IsFree ? "UI/GuildWars_WarView_GoToDefense_Button" : data.IsMine && status == GuildWarsStatus.Preparation ? "UI/GuildWars_LineUp_Edit" : "UI/GuildWars_WarZone_Look");
    }

    /// <summary>The numbers beside the zone mean nothing to somebody who sees them for the first time.</summary>
    private static IEnumerable<string> Tell(GuildWarsWarZoneWidget.ViewData zone, int freePlaces)
    {
        // At most one of these three is told, and the points always follow. An own zone with 2
        // buffs gives three pieces: mine, points, support.
        if (zone.IsTarget) yield return HudTexts.Get("UI/GuildWars_Target_About");
        else if (zone.IsMine) yield return HudTexts.Get("UI/GuildWars_WarZone_Mine");
        else if (freePlaces > 0) yield return HudTexts.Get("UI/GuildWars_WarZone_FreePlaces", ("AMOUNT", Numbers.Write(freePlaces)));
        yield return HudTexts.Get(KalnLocalization.GuildWars.WarZoneView_Points, zone.Points);
        if (zone.Buffs > 0) yield return HudTexts.Get("UI/GuildWars_WarZone_Support", ("AMOUNT", Numbers.Write(zone.Buffs)));
    }

    // The country

    private static (int Column, int Row) StopOf(int index) => ((index % Columns - 1) * 3, index / Columns * 3);

    /// <summary>Roads are open as far as zones have fallen; on the own side all are.</summary>
    private void BuildLand(IGuildWarsSharedState war)
    {
        // Where the war has no zone, the comparison with null is false and the roads stay closed.
        bool IsOpen(int index) => Side == FrontLineAffiliation.Friendly || war.GetWarZone(Side, index)?.IsDefeated() == true;
        var open = string.Concat(Enumerable.Range(0, _zones.Count).Select(index => IsOpen(index) ? '1' : '0'));
        // Roads are rebuilt only when a digit changes. With zones 0 and 1 fallen the text is 11
        // followed by 13 zeros; on the own side it is all ones.
        if (_shown.Open != open)
        {
            if (_land != null) EngineObject.Destroy(_land);
            _land = null;
            List<((int, int), (int, int), bool)> roads = [];
            // Roads to the row behind: index 1 at (0, 0) leads to index 4 at (0, 3). The nearer
            // zone decides whether one is open. The last row has nothing behind it, so the loop
            // ends at index 11.
            for (var i = 0; i < _zones.Count - Columns; i++) roads.Add((StopOf(i), StopOf(i + Columns), open[i] == '1'));
            // Roads within a row, two for each of the five. Both ends must have fallen, or the
            // road stays closed.
            for (var row = 0; row < Rows; row++)
                for (var column = 0; column < Columns - 1; column++)
                    roads.Add((StopOf(row * Columns + column), StopOf(row * Columns + column + 1), open[row * Columns + column] == '1' && open[row * Columns + column + 1] == '1'));
            // The land is set up in a callback once the art is ready. Until then the field may
            // stay null, which the removal above allows for.
            _stage.Bring(PlaceArt.Prepare("mars"), () =>
            {
                _land = PlaceArt.Country("mars", roads, 3);
                _land.Transform.SetParent(_stage.Transform, false);
            });
        }
        // Storing the shape keeps OnLateFrame from calling this method again in every frame.
        _shown = (open, PageLayout.IsWide);
        // Buildings that did not change were not touched by ShowBuilding, but they face another
        // way once the window has another shape.
        foreach (var (_, _, building) in _buildings)
            if (building != null) Turn(building);
        // In a wide window the zones farthest away begin right below.
        foreach (var sign in (ReadOnlySpan<Transform>)[Connection.NoConnectionIcon!.Transform, _enlistmentBanner.Transform])
        {
            // A wide window has them in the row of buttons, a narrow one below it. Both are put
            // right after that row, so the banner, which comes second, ends up above the sign for
            // the connection.
            sign.SetParent(PageLayout.IsWide ? _ways.Transform : _ways.Transform.Parent, false);
            if (!PageLayout.IsWide) sign.SiblingIndex = _ways.Transform.SiblingIndex + 1;
        }
        Light(_stage);
        Place();
    }

    /// <param name="kind">None where nobody has seen it yet.</param>
    private void ShowBuilding(int index, string? kind)
    {
        var (shown, side, building) = _buildings[index];
        // The side counts as well, because the same kind of building looks different for the
        // enemy.
        if (shown == kind && side == Side) return;
        if (building != null) Destroy(building);
        building = kind == null ? null : BuildingArt.Get(kind, Side == FrontLineAffiliation.Enemy);
        _buildings[index] = (kind, Side, building);
        if (building == null) return;
        building.Transform.SetParent(_stage.Transform, false);
        var (column, row) = StopOf(index);
        // Place lays the widget over the same point, so the two stay together.
        building.Transform.LocalPosition = PlaceArt.At(column, row);
        Turn(building);
    }

    /// <summary>Its front towards the eye.</summary>
    private static void Turn(SceneObject building) => building.Transform.LocalAngles = new(0, PageLayout.IsWide ? -90 : 0, 0);

    protected override void OnLateFrame()
    {
        // Only the shape of the window can differ here without a refresh. The roads stay as they
        // are if no zone has fallen since.
        if (_shown.IsWide != PageLayout.IsWide && Current.War is { } war) BuildLand(war);
        Place();
        base.OnLateFrame();
    }

    private void Place()
    {
        // The camera moves first, because the widgets are laid out by what it sees. Otherwise they
        // would trail behind while scrolling.
        _camera.Look();
        // Between resources and tabs.
        _mode.Stretch(PageLayout.IsWide ? PageLayout.Rail + 10 : 10, PageLayout.IsWide ? 10 : PageLayout.Tabs + 10, 10, PageLayout.Above);
        for (var i = 0; i < _zones.Count; i++)
        {
            var (column, row) = StopOf(i);
            // The widget aims at a point 0.8 above the ground of the zone's place.
            MapButton.Lay(_zones[i].RectTransform, _map.RectTransform, _stage.Camera, PlaceArt.At(column, row) + new Vector3(0, 0.8f, 0), ZoneSize);
        }
    }

    // What can be tapped

    private void HandleOnZoneTapped(GuildWarsWarZoneWidget button)
    {
        var index = _zones.IndexOf(button);
        // The modes take the tap first. Without them the first tap chooses a zone and a second one
        // opens it; a hidden zone just stays chosen.
        if (_isMovingZones) SelectToSwap(index);
        else if (_isSettingTarget) SetTarget(button.Data);
        else if (_chosen == index && button.Data.IsRevealed)
        {
            OpenChosen();
            // The page is being left, so there is nothing to refresh.
            return;
        }
        else _chosen = index;
        Refresh();
    }

    private void OpenChosen() => Menus.guildWarsWarZoneView.Get()!.Show(Side, _chosen);

    private void HandleOnEditClicked()
    {
        // A zone that was already picked is forgotten both on entering and on leaving the mode.
        _isMovingZones = !_isMovingZones;
        _toSwap.Clear();
        Refresh();
    }

    private void SelectToSwap(int index)
    {
        // Remove is true if the zone was picked before, so a second tap on it takes the pick back
        // and ends here.
        if (Player.GuildWarPreparationPhaseProgression is not { } preparation || _toSwap.Remove(index)) return;
        var config = preparation.GetWarZone(Side, index) is { } zone ? preparation.GetWarZoneConfig(zone.warZoneType ?? default) : null;
        // This also catches a place without a zone and a type without a configuration, where the
        // value is null.
        if (config is not { canBeMoved: true })
        {
            FlyoutManager.ShowGenericMessage(text => KalnLocalization.GuildWars.Defense_EditMode_Flyout_CannotMoveWarZone(text, config), _zones[index].TooltipAnchor);
            return;
        }
        _toSwap.Add(index);
        if (_toSwap.Count < 2) return;
        // The ids are read before the list is emptied. The picks are then gone whether or not the
        // swap takes place, and the mode stays on for the next pair.
        var (first, second) = (preparation.GetWarZone(Side, _toSwap[0])?.zoneId, preparation.GetWarZone(Side, _toSwap[1])?.zoneId);
        _toSwap.Clear();
        if (first != null && second != null) preparation.SwapWarZones(first, second);
    }

    private void HandleOnTargetEditClicked()
    {
        _isSettingTarget = !_isSettingTarget;
        // Opening the mode is enough to count as having seen it, even if no target is set.
        if (_isSettingTarget) Player.FeatureUnlocker.TryMark(Seen.GuildWarTargetSelection);
        Refresh();
    }

    /// <summary>There is one; a tap on it takes it back.</summary>
    private void SetTarget(GuildWarsWarZoneWidget.ViewData zone)
    {
        if (!zone.IsRevealed || zone.ZoneId == null)
        {
            SoundPlayer.Instance?.OnGuildWarsTargetZoneSetError();
            QMLogger.LogDebug("audio: play targeting error");
        }
        // The mode stays on after a tap that can't be used, so that the player can try another
        // zone. A defeated zone ends here without the sound for an error.
        if (!zone.IsRevealed || zone.IsDefeated || zone.ZoneId == null) return;
        _isSettingTarget = false;
        // Marking and removing use the same id, so that a tap on the marked zone removes exactly
        // what the other branch sets.
        if (zone.IsTarget) Player.GuildWarPhaseProgression.RemoveTarget(GuildWarTargetId.arrowId1);
        else
        {
            Player.GuildWarPhaseProgression.MarkTarget(zone.ZoneId, GuildWarTargetId.arrowId1);
            QMLogger.LogDebug("audio: play targeting success sound: case 3");
            SoundPlayer.Instance?.OnGuildWarsTargetZoneSet();
        }
    }
}
