using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>
/// Marks the tiles that enemies can hit: those of all enemies together, and of one unit that is looked at. The more of them reach a tile, the stronger its mark, with their
/// number: one who strikes nearly anywhere does not hide where one can keep away from the others. As long as somebody is looked at, the others' reach is faint: what he
/// reaches could not be found among it, and without it the tiles beyond would seem safe. During the player's turn it is the reach of the enemies' next one.
/// </summary>
/// <param name="reach">None where nothing can be tried out; then the marks go by the board as it is.</param>
public sealed class ZoneOfTerror(IVisualBattleQuery visualBattleQuery, IKalnGameViews views, Func<IEntity, IEntity?> getUnit, EnemyReach? reach = null)
{
    private const float Faint = 0.4f;

    /// <summary>With the number of enemies that each tells.</summary>
    private readonly Dictionary<TileView, int> _marked = [];

    /// <summary>Own heroes who tell it themselves: whoever stands before them hides their tiles.</summary>
    private readonly List<UnitView> _warned = [];
    private IEntity _currentUnit = null!, _mover = null!;
    private IReadOnlyList<IInputMessage> _plan = [];
    private bool _isShowingUnitZoneOfTerror, _isShowingPlayerZoneOfTerror, _isTemporarilyHidden;

    /// <summary>Whose own reach stands out among that of the others.</summary>
    public IEntity? LookedAt => _isShowingUnitZoneOfTerror ? _currentUnit : null;

    /// <summary>Otherwise marking all changes nothing that could be seen.</summary>
    public bool DoOthersReachFarther { get; private set; }

    public void ShowFor(IEntity unit)
    {
        (_isShowingUnitZoneOfTerror, _currentUnit) = (true, unit);
        Update();
    }

    public void Hide()
    {
        if (!_isShowingUnitZoneOfTerror) return;
        (_isShowingUnitZoneOfTerror, _currentUnit) = (false, null!);
        Update();
    }

    public void EnablePlayerZoneOfTerror()
    {
        _isShowingPlayerZoneOfTerror = true;
        Update();
    }

    public void DisablePlayerZoneOfTerror()
    {
        if (!_isShowingPlayerZoneOfTerror) return;
        _isShowingPlayerZoneOfTerror = false;
        Update();
    }

    /// <summary>Who is chosen to go somewhere, or what he is about to do instead.</summary>
    /// <returns>Whether other tiles are marked than before, for no other reason than that somebody else is chosen.</returns>
    public bool Foresee(IEntity? mover, params IReadOnlyList<IInputMessage> plan)
    {
        if (mover == _mover && plan.Count == 0 && _plan.Count == 0) return false;
        var isOnlyChosen = mover != null && plan.Count == 0 && _plan.Count == 0 && _isShowingPlayerZoneOfTerror && !_isShowingUnitZoneOfTerror;
        (_mover, _plan) = (mover!, plan);
        if (!_isShowingPlayerZoneOfTerror && !_isShowingUnitZoneOfTerror) return false;
        Dictionary<TileView, int> before = isOnlyChosen ? new(_marked) : [];
        Update();
        return isOnlyChosen && (before.Count != _marked.Count || before.Any(it => _marked.GetValueOrDefault(it.Key, -1) != it.Value));
    }

    /// <summary>After a move or an attack.</summary>
    public void Update()
    {
        if (_isTemporarilyHidden) return;
        Clear();
        if (_isShowingUnitZoneOfTerror) Show(Foretell().FirstOrDefault(zone => zone.Unit == _currentUnit) ?? visualBattleQuery.GetZoneOfTerror(_currentUnit), _ => (1, 0));
        var own = _marked.Count;
        if (_isShowingPlayerZoneOfTerror) ShowAllEnemies();
        DoOthersReachFarther = _marked.Count > own;
    }

    /// <summary>What is shown and hidden from now on comes back with <see cref="ShowIfTemporarilyHidden"/>.</summary>
    public void TemporarilyHide()
    {
        Clear();
        _isTemporarilyHidden = true;
    }

    public void ShowIfTemporarilyHidden()
    {
        if (!_isTemporarilyHidden) return;
        _isTemporarilyHidden = false;
        Update();
    }

    /// <summary>Which enemies and machines make the tile one of those that are marked now. Among the marks of all nobody sees whose they are.</summary>
    public IEnumerable<IEntity> FindThose(IEntity tile, IMatchState state)
    {
        if (_isTemporarilyHidden || !_isShowingPlayerZoneOfTerror || _isShowingUnitZoneOfTerror || views.GetTileView(tile.Id) is not { } view || !_marked.ContainsKey(view)) return [];
        if (Foretell() is { Count: > 0 } zones) return zones.Where(zone => zone.Reaches(tile)).Select(zone => zone.Unit!);
        var players = visualBattleQuery.GetEnemyPlayerIds(visualBattleQuery.GetCurrentPlayerEntityId());
        return state.GetPool(EntityPool.AliveUnits).Where(unit => players.Contains(unit.GetCurrentOwnerEntityId()) && (!unit.IsMultiTileUnit() || unit.HasTrait(UnitTrait.Stationary))
            && visualBattleQuery.GetZoneOfTerror(unit) is { } zone && zone.Reaches(tile));
    }

    /// <summary>What each of them could do to the unit there.</summary>
    public List<ForeseenStrike> FindStrikes(IEntity unit, IEntity tile) => reach?.FindStrikes(unit, tile, visualBattleQuery.GetCurrentPlayerEntityId(), _mover, _plan) ?? [];

    /// <summary>What the unit will have left when the enemies' turn begins, as far as the last question went into it.</summary>
    public int GetLeft(IEntity unit)
    {
        var then = reach?.Next?.Get(unit.Id) ?? unit;
        return then.GetStat(StatType.Health, StatPart.Current) + then.GetStat(StatType.Shield, StatPart.Current);
    }

    /// <summary>Who could take aim at the unit, to shoot a turn later. Like the marks, it is told only while they are shown.</summary>
    public List<IEntity> FindMarksmen(IEntity unit) =>
        _isTemporarilyHidden || !_isShowingPlayerZoneOfTerror ? [] : reach?.FindMarksmen(unit, visualBattleQuery.GetCurrentPlayerEntityId(), _mover, _plan) ?? [];

    /// <summary>None before the battle, when there is no next turn to look into.</summary>
    private IReadOnlyList<KalnBattle.ZoneOfTerror> Foretell() => reach?.Find(visualBattleQuery.GetCurrentPlayerEntityId(), _mover, _plan) ?? [];

    private void Clear()
    {
        foreach (var tile in _marked.Keys) tile.HideZoneOfTerror();
        _marked.Clear();
        foreach (var hero in _warned)
            if (!hero.IsNullOrDisposed()) hero.ShowStrikers(0);
        _warned.Clear();
    }

    private void ShowAllEnemies()
    {
        var zones = Foretell();
        // A whole side's reach does not say how many reach a tile.
        var all = MergeAll(zones.Count > 0 ? zones : visualBattleQuery.GetEnemyPlayerIds(visualBattleQuery.GetCurrentPlayerEntityId()).ConvertAll(visualBattleQuery.GetZoneOfTerror));
        Show(all, tile => _isShowingUnitZoneOfTerror ? (Faint, 0) : zones.Count == 0 ? (1, 0) : GetStrength(zones.Count(zone => zone.Reaches(tile))));
    }

    private static (float, int) GetStrength(int enemies) => (enemies switch { 1 => 0.7f, 2 => 0.85f, _ => 1 }, enemies);

    private static KalnBattle.ZoneOfTerror MergeAll(IEnumerable<KalnBattle.ZoneOfTerror> zones)
    {
        // The first one's tiles are added to, and it is asked again.
        KalnBattle.ZoneOfTerror all = new() { AttackableTilesNormal = [], AttackableTilesSpecial = [], MovableTiles = [] };
        foreach (var zone in zones) all.Merge(zone);
        return all;
    }

    /// <param name="getStrength">With the number of enemies, where that is to be told.</param>
    private void Show(KalnBattle.ZoneOfTerror zone, Func<IEntity, (float, int)> getStrength)
    {
        if (zone == null) return;
        foreach (var tile in zone.AttackableTilesNormal ?? []) Mark(tile, isNormalAttack: true, getStrength);
        foreach (var tile in zone.AttackableTilesSpecial ?? []) Mark(tile, isNormalAttack: false, getStrength);
    }

    private void Mark(IEntity tile, bool isNormalAttack, Func<IEntity, (float, int)> getStrength)
    {
        if (views.GetTileView(tile.Id) is not { } view)
        {
            KalnViewLogger.Log("ZoneOfTerror returned unit but should only be types. Probably a problem in the TargetingQuery.", LogLevel.Error);
            return;
        }
        // Shots pass over chasms, but nobody will ever stand there.
        if (!tile.IsWalkable() && !tile.IsWater() && !tile.IsBrokenIce() && getUnit(tile) == null || _marked.ContainsKey(view)) return;
        var unit = getUnit(tile);
        // In the midst of the reach the player's own heroes would seem to stand in gaps of it.
        var isOwn = unit != null && visualBattleQuery.IsControlledByCurrentPlayer(unit);
        var (strength, enemies) = getStrength(tile);
        _marked.Add(view, enemies);
        if (isNormalAttack) view.ShowZoneOfTerror_Attackable(unit != null, strength, isOwn);
        else view.ShowZoneOfTerror_Ability(unit != null, strength, isOwn);
        if (enemies > 0 && unit == null) view.ShowStrikers(enemies);
        else if (enemies > 0 && isOwn && views.GetUnitView(unit!.Id) is { } hero)
        {
            hero.ShowStrikers(enemies);
            _warned.Add(hero);
        }
    }
}
