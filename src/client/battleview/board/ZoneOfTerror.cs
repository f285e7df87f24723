using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>
/// Marks the tiles that enemies can hit: the reach of all enemies together, and that of a single inspected unit. The more enemies can strike a tile, the stronger is its mark, and a number counts them. So an enemy who reaches nearly every tile does not hide where the hero is safe from the others. While a unit is inspected, the reach of the others is faint, so that its own reach stands out and the tiles beyond don't seem safe. During the player's turn the marks foresee the enemies' next turn.
/// </summary>
/// <param name="reach">Foresees the enemies' next turn. Null where no turn can be tried out; then the marks show the reach on the present board.</param>
public sealed class ZoneOfTerror(IVisualBattleQuery visualBattleQuery, IKalnGameViews views, Func<IEntity, IEntity?> getUnit, EnemyReach? reach = null)
{
    private const float Faint = 0.4f;

    /// <summary>The marked tiles with the number of enemies that each mark tells.</summary>
    private readonly Dictionary<TileView, int> _marked = [];

    /// <summary>The player's heroes who show the number of enemies themselves, because units in front of them would hide their tiles.</summary>
    private readonly List<UnitView> _warned = [];
    private IEntity _currentUnit = null!, _mover = null!;
    private IReadOnlyList<IInputMessage> _plan = [];
    private bool _isShowingUnitZoneOfTerror, _isShowingPlayerZoneOfTerror, _isTemporarilyHidden;

    /// <summary>The inspected unit, whose own reach stands out among that of the others; null without one.</summary>
    public IEntity? LookedAt => _isShowingUnitZoneOfTerror ? _currentUnit : null;

    /// <summary>Whether the other enemies reach tiles that the inspected unit doesn't. If not, marking all enemies' reach would change nothing.</summary>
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

    /// <summary>Sets the unit that is about to move, and the planned action that may replace its move.</summary>
    /// <returns>Whether the marks have changed just because another unit was chosen.</returns>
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

    /// <summary>Has to be called after each move and attack.</summary>
    public void Update()
    {
        if (_isTemporarilyHidden) return;
        Clear();
        if (_isShowingUnitZoneOfTerror) Show(Foretell().FirstOrDefault(zone => zone.Unit == _currentUnit) ?? visualBattleQuery.GetZoneOfTerror(_currentUnit), _ => (1, 0));
        var own = _marked.Count;
        if (_isShowingPlayerZoneOfTerror) ShowAllEnemies();
        DoOthersReachFarther = _marked.Count > own;
    }

    /// <summary>Hides the marks until <see cref="ShowIfTemporarilyHidden"/>, which also brings back marks that were set meanwhile.</summary>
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

    /// <summary>The enemies and machines that can hit a marked tile. The marks themselves don't tell whose reach they show.</summary>
    public IEnumerable<IEntity> FindThose(IEntity tile, IMatchState state)
    {
        if (_isTemporarilyHidden || !_isShowingPlayerZoneOfTerror || _isShowingUnitZoneOfTerror || views.GetTileView(tile.Id) is not { } view || !_marked.ContainsKey(view)) return [];
        if (Foretell() is { Count: > 0 } zones) return zones.Where(zone => zone.Reaches(tile)).Select(zone => zone.Unit!);
        var players = visualBattleQuery.GetEnemyPlayerIds(visualBattleQuery.GetCurrentPlayerEntityId());
        return state.GetPool(EntityPool.AliveUnits).Where(unit => players.Contains(unit.GetCurrentOwnerEntityId()) && (!unit.IsMultiTileUnit() || unit.HasTrait(UnitTrait.Stationary))
            && visualBattleQuery.GetZoneOfTerror(unit) is { } zone && zone.Reaches(tile));
    }

    /// <summary>The greatest damage that enemies could do together to the unit on the tile.</summary>
    public ForeseenLoss FindLoss(IEntity unit, IEntity tile) => reach?.FindLoss(unit, tile, visualBattleQuery.GetCurrentPlayerEntityId(), _mover, _plan) ?? new(null, [], 0, 0);

    /// <summary>How many of the enemies that reach the tile can strike there in the same turn. This is also the number on its mark.</summary>
    public int CountStrikers(IEntity tile, int reaching) => Foretell() is { Count: > 0 } zones ? reach!.CountStrikers(tile, zones) : reaching;

    /// <summary>The health and shield that the unit will have left when the enemies' next turn begins, by the last forecast; 0 without one.</summary>
    public int GetLeft(IEntity unit) => reach?.GetLeft(unit) ?? 0;

    /// <summary>The enemies who could take aim at the unit now and shoot a turn later. Like the marks, they are told only while the marks are shown.</summary>
    public List<IEntity> FindMarksmen(IEntity unit) =>
        _isTemporarilyHidden || !_isShowingPlayerZoneOfTerror ? [] : reach?.FindMarksmen(unit, visualBattleQuery.GetCurrentPlayerEntityId(), _mover, _plan) ?? [];

    /// <summary>The reach of each enemy in the next turn; empty before the battle, when no turn can be foreseen.</summary>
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
        // Without a forecast there is only the reach of a whole side, which does not tell how many enemies reach a tile.
        var all = MergeAll(zones.Count > 0 ? zones : visualBattleQuery.GetEnemyPlayerIds(visualBattleQuery.GetCurrentPlayerEntityId()).ConvertAll(visualBattleQuery.GetZoneOfTerror));
        Show(all, tile => _isShowingUnitZoneOfTerror ? (Faint, 0) : zones.Count == 0 ? (1, 0) : GetStrength(reach!.CountStrikers(tile, zones)));
    }

    private static (float, int) GetStrength(int enemies) => (enemies switch { 1 => 0.75f, 2 => 0.88f, _ => 1 }, enemies);

    private static KalnBattle.ZoneOfTerror MergeAll(IEnumerable<KalnBattle.ZoneOfTerror> zones)
    {
        // A new zone collects the tiles, because merging changes a zone and the given ones are still needed.
        KalnBattle.ZoneOfTerror all = new() { AttackableTilesNormal = [], AttackableTilesSpecial = [], MovableTiles = [] };
        foreach (var zone in zones) all.Merge(zone);
        return all;
    }

    /// <param name="getStrength">Returns the strength of a tile's mark and the number of enemies to show on it, or 0 for no number.</param>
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
        // Shots pass over chasms, but no unit can ever stand there.
        if (!tile.IsWalkable() && !tile.IsWater() && !tile.IsBrokenIce() && getUnit(tile) == null || _marked.ContainsKey(view)) return;
        var unit = getUnit(tile);
        // The tiles of the player's own heroes get a border, because they would look like gaps in the marked area.
        var isOwn = unit != null && visualBattleQuery.IsControlledByCurrentPlayer(unit);
        var (strength, enemies) = getStrength(tile);
        _marked.Add(view, enemies);
        if (isNormalAttack) view.ShowZoneOfTerror_Attackable(unit != null, strength, isOwn);
        else view.ShowZoneOfTerror_Ability(unit != null, strength, isOwn);
        // A single enemy is told by the mark alone, or numbers would cover the board.
        if (enemies > 1 && unit == null) view.ShowStrikers(enemies);
        else if (enemies > 0 && isOwn && views.GetUnitView(unit!.Id) is { } hero)
        {
            hero.ShowStrikers(enemies);
            _warned.Add(hero);
        }
    }
}
