using KalnCore;

namespace KalnBattle;

/// <summary>
/// What enemies could strike in their next turn, on the board as it will be then. It is found out in a second battle, in which the player's turn ends: whom
/// somebody has slowed or bound may be free again, and abilities ready. Luck helps nobody there.
/// </summary>
public sealed class EnemyReach(KalnRunner runner)
{
    /// <summary>A passive ability with one of these strikes by itself.</summary>
    private static readonly AbilityVariableType[] _damage = [AbilityVariableType.dmg, AbilityVariableType.minDmg, AbilityVariableType.dmgPct, AbilityVariableType.extraDmgPct];
    private static readonly AbilityConstantType[] _shareOfDamage = [AbilityConstantType.dmgPct, AbilityConstantType.extraDmgPct];

    /// <summary>From one to the next beside him, and on.</summary>
    private static readonly HashSet<ActiveAbilityType> _jumping =
    [
        ActiveAbilityType.ArcScourge, ActiveAbilityType.ChainLightning, ActiveAbilityType.CursedArrow, ActiveAbilityType.DarkDragon, ActiveAbilityType.DarkTalonStrike,
        ActiveAbilityType.GavrusksPlagueWind, ActiveAbilityType.KissOfDeath, ActiveAbilityType.PlagueWind, ActiveAbilityType.SilentDeath,
        ActiveAbilityType.StormOfWrath, ActiveAbilityType.SwordStorm,
    ];

    private readonly IMatchState _battle = runner.Match.GetState();
    private readonly BattleForecast.ExpectedOutcome _random = new();
    private readonly Dictionary<string, IReadOnlyList<ZoneOfTerror>> _answers = [];
    private readonly HashSet<EntityId> _killed = [];
    private int _changes = -1;
    private EntityId _player;
    private TrialBattle? _trial;
    private KalnRunner? _next;

    /// <summary>How the battle would stand at the beginning of the enemies' turn, as far as the last question went into it.</summary>
    public IMatchState? Next => _next?.Match.GetState();

    public static bool MayStillMove(IEntity unit) => unit.CanMove() && !unit.HasTrait(UnitTrait.Stationary) && !unit.HasFlag(UnitFlag.ArrivedAtFinalTile) && !unit.HasFlag(UnitFlag.TurnFinished);

    /// <summary>As long as nothing happens, each question is answered only once.</summary>
    /// <param name="player">Whose enemies.</param>
    /// <param name="mover">Who is about to go: he will no longer be in the way where he stands, and any tile may be his. Without him free tiles are told for all who can still move.</param>
    /// <param name="plan">What is done first; then everybody stays where he is.</param>
    /// <returns>One for each enemy that is on the board now. None when there is no next turn, or it cannot be tried out.</returns>
    public IReadOnlyList<ZoneOfTerror> Find(EntityId player, IEntity? mover = null, params IReadOnlyList<IInputMessage> plan)
    {
        if (!_battle.IsMatchRunning()) return [];
        if (_changes != runner.Changes) _answers.Clear();
        _changes = runner.Changes;
        var question = $"{player} {mover?.Id} {string.Join(' ', plan)}";
        if (!_answers.TryGetValue(question, out var answer)) _answers.Add(question, answer = TryOut(player, mover, plan));
        return answer;
    }

    /// <summary>As in the last question that was tried out, but with these out of everybody's way as well.</summary>
    public IReadOnlyList<ZoneOfTerror> Without(IReadOnlyCollection<EntityId> leaving)
    {
        var state = _next!.Match.GetState();
        foreach (var id in leaving)
            if (state.Get(id) is { } unit && !unit.IsDead(state)) _next.OperationProcessor.RemoveUnitFromTiles(unit, removeTileFromUnit: true);
        if (leaving.Count > 0) _next.OperationProcessor.RefreshEffects(new RefreshEffectOptions(RefreshEffectType.Automatically, RefreshEffectTrigger.UnitPositionChanged));
        _next.InvalidateCaches();

        List<ZoneOfTerror> zones = [];
        foreach (var unit in state.GetPool(EntityPool.AliveUnits))
        {
            if (_battle.Get(unit.Id) is not { } enemy || !unit.IsEnemy(_player, state) || unit.GetMainTile(state) == null || unit.IsMultiTileUnit() && !unit.HasTrait(UnitTrait.Stationary)) continue;
            var zone = _next.InternalBattleQuery.GetZoneOfTerror(unit);
            if (zone.MovableTiles != null) AddPlacesOfFriends(unit, zone, state);
            AddThoseBeside(unit, zone, state);
            zones.Add(InBattle(enemy, zone));
        }
        // Whoever nobody strikes may live on, though fire or poison would kill him now.
        foreach (var unit in _battle.GetPool(EntityPool.AliveUnits))
            if (unit.IsEnemy(_player, _battle) && !_killed.Contains(unit.Id) && !unit.IsMultiTileUnit() && unit.GetMainTile(_battle) != null && !zones.Exists(zone => zone.Unit == unit))
                zones.Add(runner.InternalBattleQuery.GetZoneOfTerror(unit));
        foreach (var machine in state.GetPool(EntityPool.AliveMachines))
            if (_battle.Get(machine.Id) is { } enemy && machine.IsEnemy(_player, state)) zones.Add(InBattle(enemy, _next.InternalBattleQuery.GetMachineZoneOfTerror(machine)));
        return zones;
    }

    /// <summary>As in the last question that was tried out, but with the unit on that tile.</summary>
    public IReadOnlyList<ZoneOfTerror> With(EntityId unit, EntityId tile)
    {
        var state = _next!.Match.GetState();
        if (state.Get(unit) is { } arriving && !arriving.IsDead(state) && state.Get(tile) is { } place && place.IsEmpty()) _next.OperationProcessor.SetUnitPosition(arriving, [place], resetPreviousTile: true);
        return Without([]);
    }

    /// <summary>Whether the last plan would kill the unit.</summary>
    public bool WouldFall(EntityId unit) => _killed.Contains(unit);

    private IReadOnlyList<ZoneOfTerror> TryOut(EntityId player, IEntity? mover, IReadOnlyList<IInputMessage> plan)
    {
        try
        {
            _player = player;
            Carry(plan);
            var state = _next!.Match.GetState();
            if (state.GetCurrentPlayerEntityId() == player) _next.Apply(new EndTurnMessage());
            if (state.GetMatchTurn().CurrentTurnStage != TurnStage.Start) _next.Apply(new StartTurnMessage());
            // Where somebody who is called will stand, luck decides.
            List<EntityId> called = [.. state.GetPool(EntityPool.AliveUnits).Where(unit => _battle.Get(unit.Id) == null).Select(unit => unit.Id)];
            if (mover != null) return Without([mover.Id, .. called]);
            var zones = Without(called);
            List<EntityId> movers = plan.Count > 0 ? [] : [.. _battle.GetPool(EntityPool.AliveUnits).Where(unit => unit.GetCurrentOwnerEntityId() == player && MayStillMove(unit)).Select(unit => unit.Id)];
            if (movers.Count == 0) return zones;
            foreach (var wider in Without(movers))
            {
                if (zones.FirstOrDefault(zone => zone.Unit == wider.Unit) is not { } zone) continue;
                wider.AttackableTilesNormal?.RemoveWhere(tile => !tile.IsEmpty());
                wider.AttackableTilesSpecial?.RemoveWhere(tile => !tile.IsEmpty());
                zone.Merge(wider);
            }
            return zones;
        }
        catch (Exception e) when (TrialBattle.IsFailure(e))
        {
            TrialBattle.Report(e, runner);
            _trial = null;
            return [];
        }
    }

    /// <summary>Enemies who may block a blow, or may not, do what saves them.</summary>
    private void Carry(IReadOnlyList<IInputMessage> plan)
    {
        Play(whateverCan: false);
        if (_killed.Count == 0) return;
        var killed = _killed.Count;
        Play(whateverCan: true);
        if (_killed.Count > killed) Play(whateverCan: false);
        _random.Begin(0, highest: false, onlyCertain: true);

        void Play(bool whateverCan)
        {
            _random.Begin(0, highest: false, whateverCan, onlyCertain: !whateverCan);
            _next = (_trial ??= new(runner, _random)).Stand();
            foreach (var message in plan) _next.Apply(message);
            _killed.Clear();
            var state = _next.Match.GetState();
            foreach (var unit in _battle.GetPool(EntityPool.AliveUnits))
                if (unit.IsEnemy(_player, _battle) && (state.Get(unit.Id) is not { } after || after.IsDead(state))) _killed.Add(unit.Id);
        }
    }

    /// <summary>Enemies make room for each other.</summary>
    private void AddPlacesOfFriends(IEntity unit, ZoneOfTerror zone, IMatchState state)
    {
        List<(TileContentComponent Place, EntityId Foot)> cleared = [];
        foreach (var friend in state.GetPool(EntityPool.AliveUnits))
            if (friend.Id != unit.Id && friend.IsEnemy(_player, state) && !friend.IsMultiTileUnit() && friend.CanMove() && friend.GetMainTile(state)?.GetComponent<TileContentComponent>() is { } place)
            {
                cleared.Add((place, place.ContentId));
                place.ContentId = EntityId.NO_ENTITY;
            }
        var further = _next!.InternalBattleQuery.GetTilesToStrikeFrom(unit);
        further.RemoveWhere(zone.MovableTiles!.Contains);
        if (further.Count > 0)
        {
            (zone.AttackableTilesNormal ??= []).AddRange(_next.AttackQuery.GetAllTilesInNormalAttackRange(unit, further));
            (zone.AttackableTilesSpecial ??= []).AddRange(_next.AttackQuery.GetAllTilesInAbilityRange(unit, further, includeNormalAttack: false));
            zone.MovableTiles!.AddRange(further);
        }
        foreach (var (place, foot) in cleared) place.ContentId = foot;
    }

    /// <summary>Abilities, and blows that come with a plain attack, mostly go on from whoever is struck to those beside him, and some from there.</summary>
    private void AddThoseBeside(IEntity unit, ZoneOfTerror zone, IMatchState state)
    {
        var special = zone.AttackableTilesSpecial ??= [];
        var (isAimedAtGround, jumps) = (false, unit.HasTriggeredAbility(TriggeredAbilityType.LivingLightning));
        foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
        {
            var active = _next!.AbilitiesDatabase.GetActive(ability.AbilityName);
            isAimedAtGround |= special.Count > 0 && _next.InternalBattleQuery.GetAbilityTargetingOptions(ability.AbilityName).IsTileTargeting && !active.BeginsWithCharge
                && active.GetPossibleAdditionalTargetTilesForDangerZone(unit, unit.GetMainTile(state), []) == null;
            jumps |= _jumping.Contains(ability.AbilityName);
        }
        HashSet<IEntity> reached = [.. special];
        if (isAimedAtGround)
            foreach (var tile in reached) special.AddRange(tile.TileNeighbours(state).Where(beside => beside.IsWalkable()));
        if (HasMoreThanPlainAttack(unit))
        {
            reached.UnionWith(zone.AttackableTilesNormal ?? []);
            // Some of these blows fall where it stops.
            foreach (var tile in zone.MovableTiles ?? []) reached.UnionWith(tile.TileNeighbours(state).Where(beside => beside.IsWalkable()));
            special.AddRange(reached);
        }
        Queue<IEntity> struck = new(state.GetPool(EntityPool.AliveUnits).Where(other => other.IsEnemy(unit, state)).Select(other => other.GetMainTile(state)).OfType<IEntity>().Where(reached.Contains));
        while (struck.TryDequeue(out var tile))
            foreach (var beside in tile.TileNeighbours(state))
            {
                if (!beside.IsWalkable()) continue;
                special.Add(beside);
                if (jumps && reached.Add(beside) && beside.GetUnit(state) is { } next && next.IsEnemy(unit, state)) struck.Enqueue(beside);
            }
    }

    private bool HasMoreThanPlainAttack(IEntity unit) =>
        unit.GetNormalAttackType() != _next!.Configuration!.DefaultActiveAbility
        || unit.GetComponent<TriggeredAbilityComponent>().Abilities.Any(ability => _next.AbilitiesDatabase.GetConfig(ability.Type) is { } numbers
            && (_damage.Any(numbers.Variables.ContainsKey) || _shareOfDamage.Any(numbers.Constants.ContainsKey)));

    private ZoneOfTerror InBattle(IEntity enemy, ZoneOfTerror zone) => new()
    {
        Unit = enemy, AttackableTilesNormal = InBattle(zone.AttackableTilesNormal), AttackableTilesSpecial = InBattle(zone.AttackableTilesSpecial), MovableTiles = InBattle(zone.MovableTiles),
    };

    private OrderedSet<IEntity>? InBattle(OrderedSet<IEntity>? tiles) => tiles == null ? null : [.. tiles.Select(tile => _battle.Get(tile.Id)).OfType<IEntity>()];
}
