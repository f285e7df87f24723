/*
 * Draws a tier as a landscape with roads, a boss and a machine, and lays flat node buttons and
 * arrows over it. Show takes the stops and reuses or adds buttons; BuildLand asks the stage for
 * the art, and LayLand is called back to set up figures and roads. OnLateFrame projects the nodes
 * through the stage's camera again, so that the buttons stay on their places. For animated
 * progress ShowChanges comes first and touches the buttons alone, then UnlockNextNodes replaces
 * _stops and redraws the roads.
 */
using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient;

/// <summary>The map of a tier: a landscape with the machine at the run's present node and the boss at the end. The roads show which ways are done, open or closed.</summary>
public sealed class MachinesOfWarEventCampaignMap : Behaviour
{
    private const float NodeSize = 2.9f, CurrentSize = 3.4f, MachineSize = 1.3f, BossSize = 2.2f, SecondsToLight = 0.5f, SecondsToMove = 0.6f, BetweenChanges = 0.15f, ArrowHeight = 26;
    private const int StepsToLight = 6;

    /// <summary>
    /// _choice colours the roads to open nodes while more than one node is open; _left is for roads
    /// with a discarded node at either end.
    /// </summary>
    private static readonly Color _choice = Color.Rgb(0xC9F1FF), _left = PlaceArt.ClosedRoad.WithAlpha(0.3f);

    /// <summary>
    /// Grows to the longest list of stops shown and is never shortened. _buttons[i] belongs to
    /// _stops[i], and surplus buttons are switched off.
    /// </summary>
    private readonly List<MachinesOfWarEventCampaignNodeButton> _buttons = [];
    private readonly Dictionary<(int From, int To), SceneObject> _roads = [];
    /// <summary>
    /// Reused in the same way as the buttons: _arrows[i] runs along _openWays[i], so there must be
    /// at least as many strips as open ways.
    /// </summary>
    private readonly List<PathStrip> _arrows = [];
    private List<(MachinesOfWarStop From, MachinesOfWarStop To)> _openWays = [];
    private PageStage _stage = null!;
    private Action<MachinesOfWarEventCampaignNodeButton> _onTap = null!, _onRest = null!;
    private List<MachinesOfWarStop> _stops = [];
    /// <summary>
    /// Both are null from the moment BuildLand drops the old landscape until LayLand has made the
    /// new one, so their users have to check.
    /// </summary>
    private SceneObject? _land, _machine;
    /// <summary>
    /// What the present landscape was built from. BuildLand compares it with the new values, and
    /// LayLand reads it when the art has come. Seed holds the tier.
    /// </summary>
    private (string Theme, string? MachineId, string? BossId, int Seed, bool IsWide, string Ways) _shown;
    private IUnitProgression _units = null!;

    public static MachinesOfWarEventCampaignMap Create(EngineObject screen, PageStage stage, Action<MachinesOfWarEventCampaignNodeButton> onTap, Action<MachinesOfWarEventCampaignNodeButton> onRest)
    {
        var it = Shape.New<RectTransform>("Map", "", screen).Stretch().SceneObject.Add<MachinesOfWarEventCampaignMap>();
        (it._stage, it._onTap, it._onRest, it.Transform.SiblingIndex) = (stage, onTap, onRest, 0);
        return it;
    }

    /// <summary>
    /// A button that is switched off still keeps its last stop in Shown, so that an inactive one
    /// must not count as a match.
    /// </summary>
    internal MachinesOfWarEventCampaignNodeButton? GetButton(int node) => _buttons.Find(it => it.SceneObject.ActiveSelf && it.Shown.Index == node);

    /// <param name="machineId">The machine that stands at the run's present node; null for none.</param>
    internal void Show(List<MachinesOfWarStop> stops, int tier, string? machineId, IUnitProgression units)
    {
        (_stops, _units) = (stops, units);
        while (_buttons.Count < stops.Count)
        {
            _buttons.Add(MachinesOfWarEventCampaignNodeButton.Create(this, _onTap, _onRest));
            // Buttons that are nearer lie over those behind them.
            _buttons[^1].Transform.SiblingIndex = 0;
        }
        for (var i = 0; i < _buttons.Count; i++)
        {
            _buttons[i].SceneObject.SetActive(i < stops.Count);
            if (i < stops.Count) _buttons[i].Show(stops[i]);
        }
        // This keeps the landscape when nothing in its key has changed, and then the next line
        // recolours the roads. After a rebuild LayLand draws them instead.
        BuildLand(tier, machineId);
        if (_land != null) UpdateSplinePaths();
        ShowOpenWays();
        Place();
    }

    private void UpdateSplinePaths()
    {
        foreach (var (from, to) in GetWays()) ShowRoad(from, to);
        PlaceMachine(0);
    }

    /// <summary>Arrows run along the roads that can be taken now.</summary>
    private void ShowOpenWays()
    {
        // A road counts as open when its start is completed and its end available. A completed
        // node that leads to two available ones gives two entries.
        _openWays = [.. GetWays().Where(it => it.From.State == MachineOfWarMapNodeState.Completed && it.To.State == MachineOfWarMapNodeState.Available)];
        while (_arrows.Count < _openWays.Count)
        {
            var strip = Pieces.At(Shape.New<PathStrip>("Arrows", "", this), Align.LowerLeft, 0, 0, 0, 0);
            (strip.Sprites, strip.Color, strip.Transform.SiblingIndex) = ([MachinesOfWarEventCampaignSplineModifier.Arrow], Color.White with { A = 0.75f }, 0);
            // Place writes Points[0] and Points[1] by index, so both must exist beforehand.
            strip.Points.AddRange([default, default]);
            strip.SceneObject.Add<MachinesOfWarEventCampaignSplineModifier>().scrollSpeed = -0.8f;
            _arrows.Add(strip);
        }
        for (var i = 0; i < _arrows.Count; i++) _arrows[i].SceneObject.SetActive(i < _openWays.Count);
    }

    /// <summary>Animates the nodes that have changed to a state, before the roads change.</summary>
    internal IEnumerator ShowChanges(IEnumerable<MachinesOfWarStop> stops, MachineOfWarMapNodeState state)
    {
        // The list is made before any button changes. ShowChange sets Shown, so a query that ran
        // again afterwards would find no changes and skip the pause.
        List<MachinesOfWarStop> changed = [.. stops.Where(it => it.State == state && GetButton(it.Index) is { } button && button.Shown.State != state)];
        foreach (var stop in changed) GetButton(stop.Index)!.ShowChange(stop);
        if (changed.Count > 0) yield return new WaitSeconds(BetweenChanges);
    }

    /// <summary>Animates the roads that have opened, and the nodes to which they lead.</summary>
    internal IEnumerator UnlockNextNodes(List<MachinesOfWarStop> stops)
    {
        // The comparison uses the old _stops and not the buttons, as ShowChanges has already given
        // those their new states while the roads still show the old ones.
        var before = _stops.ToDictionary(it => it.Index, it => it.State);
        // The new list must have the nodes of the last Show in the same order, because no buttons
        // are added here and Place pairs both lists by index.
        _stops = stops;
        var changed = stops.FindAll(it => before.GetValueOrDefault(it.Index) != it.State);
        // The animation also runs when nodes have changed but none has opened, since the roads and
        // the machine must still follow.
        if (changed.Count > 0) yield return ShowUnlockAnimation(changed.FindAll(it => it.State == MachineOfWarMapNodeState.Available));
    }

    private IEnumerator ShowUnlockAnimation(List<MachinesOfWarStop> opened)
    {
        // The roads that light up step by step: they lead from a completed node to one that has
        // just opened.
        List<(MachinesOfWarStop From, MachinesOfWarStop To)> ways = [.. GetWays().Where(it => opened.Contains(it.To) && it.From.State == MachineOfWarMapNodeState.Completed)];
        // The other roads get their new colour at once and in full length.
        foreach (var (from, to) in GetWays().Except(ways)) ShowRoad(from, to);
        // Six steps light 1/6, 2/6 and so on up to the whole road, about 0.08 seconds apart.
        // Without the cast to float the share would be 0 until the last step.
        for (var step = 1; step <= StepsToLight && ways.Count > 0; step++)
        {
            foreach (var (from, to) in ways) ShowRoad(from, to, step / (float)StepsToLight);
            yield return new WaitSeconds(SecondsToLight / StepsToLight);
        }
        PlaceMachine(SecondsToMove);
        ShowOpenWays();
        foreach (var stop in opened) GetButton(stop.Index)?.ShowChange(stop);
        // The machine's movement runs beside this routine, so the wait keeps the caller from going
        // on before it has arrived.
        yield return new WaitSeconds(SecondsToMove);
    }

    /// <summary>
    /// Each stop lists the indices of the nodes before it. A stop with From 3 and 4 gives the roads
    /// 3 to it and 4 to it; an index without a stop is dropped.
    /// </summary>
    private IEnumerable<(MachinesOfWarStop From, MachinesOfWarStop To)> GetWays() => _stops.SelectMany(to => to.From.Select(from => (_stops.Find(it => it.Index == from)!, to)).Where(it => it.Item1 != null));

    /// <summary>The run's present node: the next one, the last one before a fork, or the boss.</summary>
    private MachinesOfWarStop? GetCurrent()
    {
        // With one open node that is no boss, this is the place. With an open boss or a fork it is
        // the last completed node leading to the first open one, so the machine does not stand in
        // the boss. With nothing open it is the last completed node that is no chest, or else the
        // first stop.
        var open = _stops.FindAll(it => it.IsNext);
        if (open.Count == 1 && !open[0].IsBoss) return open[0];
        return _stops.FindLast(it => it.State == MachineOfWarMapNodeState.Completed && (open.Count == 0 ? it.Chest == null : open[0].From.Contains(it.Index))) ?? _stops.FirstOrDefault();
    }

    private void BuildLand(int tier, string? machineId)
    {
        if (_stops.Count == 0) return;
        var boss = _stops.Find(it => it.IsBoss)?.Battle?.LevelConfiguration;
        // The enemy with the greatest power stands for the boss battle.
        var bossId = boss?.enemies?.Select(enemy => _units.GetUnitOfAnyKind(enemy)).MaxBy(it => it.GetPower())?.Id;
        var theme = ContentUniverse.GetTheme((boss ?? _stops[0].Battle?.LevelConfiguration)?.boardId ?? "").ToString();
        // The key holds the places of the roads but not the states of the nodes, so progress in a
        // run recolours roads without building the landscape again.
        var key = (theme, machineId, bossId, tier, PageLayout.IsWide, string.Join(' ', GetWays().Select(it => $"{it.From.Place}{it.To.Place}")));
        if (key == _shown) return;
        // This must be set before the art is requested, because LayLand takes the theme, figures
        // and seed from it.
        _shown = key;
        // The roads and figures hang on the landscape and go with it, so _roads merely has to
        // forget them.
        if (_land != null) EngineObject.Destroy(_land);
        (_land, _machine) = (null, null);
        _roads.Clear();
        List<UnitLook> looks = [];
        if (machineId != null) looks.Add(UnitArt.Look(machineId));
        if (bossId != null) looks.Add(UnitArt.Look(bossId) with { IsBoss = true });
        _stage.Bring(PlaceArt.Prepare(theme, looks), LayLand);
        _stage.Camera.Background = CampaignLand.GetHaze(theme);
        // In a narrow window the road leads away from the camera, in a wide one from left to right.
        if (PageLayout.IsWide) _stage.Look(new(42, 32, 17), new(3.6f, 0, 18), 39, 1.45f);
        else _stage.Look(new(0, 54, -14), new(0, 0, 18.6f), 43, 0.95f);
    }

    private void LayLand()
    {
        _land = PlaceArt.Country(_shown.Theme, GetWays().Select(it => (it.From.Place, it.To.Place, false)), _shown.Seed + 8, isDrawn: false);
        _land.Transform.SetParent(_stage.Transform, false);
        // The figures turn with the camera: the boss faces 180 degrees in a narrow window and 90
        // in a wide one, the machine 200 and 110.
        var turn = _shown.IsWide ? -90 : 0;
        if (_shown.BossId is { } boss && _stops.Find(it => it.IsBoss) is { } last) CampaignLand.Stand(UnitArt.Model(UnitArt.Look(boss) with { IsBoss = true }), _land, At(last), BossSize, 180 + turn);
        // The position is a placeholder until UpdateSplinePaths moves the machine to the present
        // node.
        if (_shown.MachineId is { } machine) CampaignLand.Stand(_machine = UnitArt.Model(UnitArt.Look(machine)), _land, default, MachineSize, 200 + turn);
        UpdateSplinePaths();
    }

    /// <param name="share">How much of the road is lit, from 0 to 1.</param>
    private void ShowRoad(MachinesOfWarStop from, MachinesOfWarStop to, float share = 1)
    {
        if (_land == null) return;
        var isFork = _stops.Count(it => it.State == MachineOfWarMapNodeState.Available) > 1;
        // The first match decides: a discarded end comes before all else, then a start that is not
        // completed closes the road. From a completed node, a completed end gives an open road,
        // and an available one the choice colour at a fork.
        var color = from.State == MachineOfWarMapNodeState.Discarded || to.State == MachineOfWarMapNodeState.Discarded ? _left
            : from.State != MachineOfWarMapNodeState.Completed ? PlaceArt.ClosedRoad
            : to.State == MachineOfWarMapNodeState.Completed ? PlaceArt.OpenRoad : to.State == MachineOfWarMapNodeState.Available ? isFork ? _choice : PlaceArt.OpenRoad : PlaceArt.ClosedRoad;
        // A road is replaced as a whole for a new colour or share, so the old one must go or both
        // would lie on top of each other.
        if (_roads.Remove((from.Index, to.Index), out var old)) EngineObject.Destroy(old);
        var road = _roads[(from.Index, to.Index)] = PlaceArt.Road(from.Place, to.Place, color, share);
        road.Transform.SetParent(_land.Transform, false);
    }

    private void PlaceMachine(float seconds)
    {
        if (_machine is not { } machine || GetCurrent() is not { } current) return;
        // The machine stands behind the node, whose button would otherwise cover it.
        var place = At(current);
        if (seconds > 0) Tween.To(machine, () => machine.Transform.LocalPosition, it => machine.Transform.LocalPosition = it, place, seconds, Ease.SineOut);
        else machine.Transform.LocalPosition = place;
    }

    private static Vector3 At(MachinesOfWarStop stop) => PlaceArt.At(stop.Place.Column, stop.Place.Row);

    /// <summary>
    /// A rebuild needs stops, as BuildLand stores no new key without them and would be called in
    /// every frame.
    /// </summary>
    protected override void OnLateFrame()
    {
        // The figures face another direction in a window of another shape.
        if (_stops.Count > 0 && _shown.IsWide != PageLayout.IsWide) BuildLand(_shown.Seed, _shown.MachineId);
        Place();
    }

    private void Place()
    {
        // Points from the landscape to the camera that BuildLand sets: along x in a wide window,
        // along negative z in a narrow one.
        var (near, current) = (PageLayout.IsWide ? Vector3.UnitX : -Vector3.UnitZ, GetCurrent());
        for (var i = 0; i < _openWays.Count; i++)
        {
            var (from, to) = (At(_openWays[i].From), At(_openWays[i].To));
            // The arrow reaches from the edge of one node to that of the other.
            (_arrows[i].Points[0], _arrows[i].Points[1]) = (Seen(Vector3.Lerp(from, to, 0.28f)), Seen(Vector3.Lerp(from, to, 0.72f)));
        }
        for (var i = 0; i < _stops.Count; i++)
        {
            var isCurrent = _stops[i] == current;
            // The button is moved towards the camera, so that it does not cover the machine.
            _buttons[i].MakeRoom(isCurrent);
            // The present node moves forward by 2.3 and the boss by 2.2 to leave room for their
            // figures; other nodes move by 0.2.
            MapButton.Lay(
                _buttons[i].RectTransform, RectTransform, _stage.Camera, At(_stops[i]) + near * (isCurrent ? 2.3f : _stops[i].IsBoss ? 2.2f : 0.2f),
                isCurrent || _stops[i].IsBoss || _stops[i].Chest != null ? CurrentSize : NodeSize);
        }

        // Turns a share of the view into a position from the lower left corner, which is where the
        // strips are anchored: (0.5, 0.25) on a map of 1000 by 800 becomes (500, 200).
        PathPoint Seen(Vector3 at) => _stage.Camera.WorldToViewport(at) is var view ? new() { Position = new Vector2(view.X, view.Y) * RectTransform.Rect.Size, Height = ArrowHeight } : default;
    }
}
