/*
 * Checks the extension methods through which the rules ask about units, tiles, players, teams,
 * effects and stats. The constructor sets up a TestBoard with one player against two and an
 * environment player, and xUnit repeats that for each test. Tests then place units or set
 * components directly and ask the same question from several starting points, such as a tile, the
 * foot on it or the unit itself. Many questions take a bool that widens or narrows the answer, so
 * both settings are often tried.
 */
namespace KalnBattle.Tests;

public class VocabularyTests
{
    private readonly TestBoard _board = new();
    private readonly IEntity _ann, _bob, _cid, _environment;
    private readonly MatchState _state;

    /// <summary>
    /// The order of the calls matters: players are numbered from 0, which makes the environment
    /// player 3, and _bob comes before _cid within their team.
    /// </summary>
    public VocabularyTests()
    {
        _state = _board.State;
        _ann = _board.AddPlayer(TeamId.Team1_Default, PlayerType.Human);
        _bob = _board.AddPlayer(TeamId.Team2_DefaultEnemy);
        _cid = _board.AddPlayer(TeamId.Team2_DefaultEnemy);
        _environment = _board.AddPlayer(TeamId.Environment, PlayerType.Environment);
    }

    [Fact]
    public void FindsTheUnitBehindATile()
    {
        IEntity tile = _board.Tile(1, 1), second = _board.Tile(1, 2), unit = _board.AddUnit(_ann, tile, second);
        // A tile does not hold its unit directly. Its content is a foot, and the foot leads to the
        // unit, which has one foot per tile it covers.
        var foot = tile.GetTileContent(_state);
        Assert.Same(unit, tile.GetUnit(_state));
        Assert.Same(unit, foot.GetUnit(_state));
        Assert.Null(_board.Tile(0, 0).GetUnit(_state));
        Assert.Null(((IEntity?)null).GetUnit(_state));
        Assert.Equal([tile.Id, second.Id], unit.GetTileIds(_state));
        Assert.Equal([tile, second], unit.GetTiles(_state));
        // The first tile given is the main one, and unit, foot and tile agree on it.
        Assert.Equal((tile.Id, tile.Id, tile.Id), (unit.GetMainTileId(_state), foot.GetMainTileId(_state), tile.GetMainTileId(_state)));
        Assert.True(unit.IsMultiTileUnit());
        // Starting from one tile yields the feet on both.
        Assert.Equal(2, tile.GetUnitFeet(_state).Count);

        // This unit stands nowhere. Its main tile id is NO_ENTITY, but a position cannot be
        // expressed that way, so GetPosition throws.
        var homeless = Blueprints.Unit(_board.NextId());
        Assert.Equal(EntityId.NO_ENTITY, homeless.GetMainTileId(_state));
        Assert.Throws<ArgumentOutOfRangeException>(() => homeless.GetPosition(_state));
    }

    [Fact]
    public void FindsTheMachineOnAPlatform()
    {
        IEntity machine = Blueprints.Machine(_board.NextId()), platform = Blueprints.MachineOfWarPlatform(_board.NextId()), tile = _board.Tile(0, 0);
        _state.Add(machine);
        _state.Add(platform);
        // The links run one way, from the tile to the platform and from the platform to the
        // machine. Asking the platform therefore finds the machine, while the tile gives null and
        // the machine knows no tiles.
        platform.GetComponent<MachinePlatformComponent>().MachineId = machine.Id;
        tile.GetComponent<TileContentComponent>().ContentId = platform.Id;
        Assert.Same(machine, platform.GetUnitOrMachine(_state));
        Assert.Null(tile.GetUnitOrMachine(_state));
        Assert.Empty(machine.GetTileIds(_state));
        // The Dead flag does not end a machine's life in the sense of IsAlive; IsDestroyedMachine
        // is the question to ask.
        machine.GetComponent<UnitFlagsComponent>().Add(UnitFlag.Dead);
        Assert.True(machine.IsAlive(_state));
        Assert.True(machine.IsDestroyedMachine());
    }

    [Fact]
    public void TellsFriendsFromEnemies()
    {
        IEntity unit = _board.AddUnit(_ann, _board.Tile(0, 0)), friend = _board.AddUnit(_ann, _board.Tile(1, 0)), enemy = _board.AddUnit(_bob, _board.Tile(2, 0));
        Assert.True(unit.IsFriend(friend, _state));
        Assert.True(unit.IsEnemy(enemy, _state));
        Assert.True(unit.IsEnemy(_board.Tile(2, 0).GetTileContent(_state), _state));
        // A missing entity is nobody's enemy.
        Assert.False(unit.IsEnemy((IEntity?)null, _state));
        Assert.True(_board.Tile(1, 0).IsFriendOrHasFriendlyUnitOnIt(unit, _state));
        // Two effects without an owner count as friends, although neither was added to the state.
        Assert.True(Blueprints.Effect((EntityId)90).IsFriend(Blueprints.Effect((EntityId)91), _state));

        // Overriding the owner moves the unit to the other side for now. The original team stays
        // known and can be asked for explicitly.
        friend.GetComponent<OwnerComponent>().Override(_bob.Id);
        Assert.True(unit.IsEnemy(friend, _state));
        Assert.True(unit.IsFriend(friend, UnitTeamSelectionType.ByOriginalTeam, _state));
        Assert.Equal((TeamId.Team2_DefaultEnemy, TeamId.Team1_Default), (friend.GetCurrentTeamId(_state), friend.GetOriginalTeamId(_state)));
        // Sorting makes the comparison independent of the order returned. The enemy was created
        // after the friend and so has the higher id.
        Assert.Equal([enemy, friend], _state.GetAllEnemyUnitsOfUnit(unit).OrderByDescending(other => (int)other.Id));
        // The tile itself belongs to nobody, even with a unit of _ann on it, which gives -1. The
        // second variant falls back to the environment player, and the foot on the tile leads to
        // _ann.
        Assert.Equal((PlayerId)(-1), _board.Tile(0, 0).GetOriginalPlayerId(_state));
        Assert.Equal((PlayerId)3, _board.Tile(0, 0).GetOriginalPlayerIdOrEnviromnent(_state));
        Assert.False(_board.Tile(0, 0).IsEnvironmentAbility());
        Assert.Same(_ann, _board.Tile(0, 0).GetTileContent(_state).GetOriginalPlayer(_state));
    }

    [Fact]
    public void AUnitLivesByFlagPoolAndHealth()
    {
        IEntity tile = _board.Tile(0, 0), unit = _board.AddUnit(_ann, tile);
        var (flags, health) = (unit.GetComponent<UnitFlagsComponent>(), unit.GetComponent<HealthComponent>());
        // A tile counts as alive through the unit on it, so the empty one does not.
        Assert.True(tile.IsAlive(_state));
        Assert.False(_board.Tile(1, 0).IsAlive(_state));
        health.RemainingValue = 0;
        Assert.False(unit.IsAlive(_state));
        // PreventDeath outweighs health of 0, but not the removal from the pool of living units
        // further down.
        flags.Add(UnitFlag.PreventDeath);
        Assert.True(unit.IsAlive(_state));
        flags.Add(UnitFlag.Fled);
        // A unit that fled is defeated and alive at the same time, so neither answer can stand in
        // for the other.
        Assert.Equal((true, true), (unit.IsAlive(_state), unit.IsDefeated(_state)));
        _state.RemoveFromPools(unit, EntityPool.AliveUnits);
        Assert.False(unit.IsAlive(_state));
        Assert.False(unit.MatchesUnitSelectionType(UnitSelectionType.OnlyAlive, _state));
        // OnlyTargetable still accepts the unit after it has left the pool, unlike OnlyAlive. A
        // tile is no unit and fails even for Any.
        Assert.True(unit.MatchesUnitSelectionType(UnitSelectionType.OnlyTargetable, _state));
        Assert.False(tile.MatchesUnitSelectionType(UnitSelectionType.Any, _state));
    }

    [Fact]
    public void TilesAreFreeUnderConditions()
    {
        IEntity tile = _board.Tile(0, 0), taken = _board.Tile(1, 0), unit = _board.AddUnit(_ann, taken);
        // The three flags relax one condition each: the first admits tiles whose unit is
        // Steppable, the second temporary tiles, the third tiles with a unit on them.
        Assert.True(tile.IsFreeTile(_state, false, false, false));
        tile.GetComponent<TileComponent>().IsTemporary = true;
        Assert.False(tile.IsFreeTile(_state, false, false, false));
        Assert.True(tile.IsFreeTile(_state, false, true, false));
        Assert.False(taken.IsFreeTile(_state, true, false, false));
        Assert.True(taken.IsFreeTile(_state, false, false, true));
        unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Steppable);
        Assert.True(taken.IsFreeTile(_state, true, false, false));
        Assert.False(taken.IsFreeTile(_state, false, false, false));

        taken.ReserveForUnit(unit);
        // A reservation can be lifted only by its holder, so the call with _ann changes nothing.
        taken.RemoveReserveForUnit(_ann);
        Assert.False(taken.CanAddUnitFromAbility(_state, true));
        taken.RemoveReserveForUnit(unit);
        // The tile is available even though a unit stands on it, because that unit became
        // Steppable above.
        Assert.True(taken.CanAddUnitFromAbility(_state, true));
        _bob.GetComponent<DraftingComponent>().PendingDraftingTileId = taken.Id;
        Assert.False(taken.CanAddUnitFromAbility(_state, true));
        // The drafting that _bob has pending blocks the tile for an ability but is not held
        // against _bob when his id is passed.
        Assert.False(taken.IsTilePendingDrafting(_state, _bob.Id));

        taken.GetComponent<TileMovementComponent>().WalkableType = WalkableType.Blocking;
        // Blocking ground is not free even with all three relaxations.
        Assert.False(taken.IsFreeTile(_state, true, true, true));
        // The tile's id is part of the rule: an amphibious unit may walk on "brokenice" although
        // the tile is still Blocking.
        taken.GetComponent<EntityComponent>().Id = "brokenice";
        unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Amphibious);
        Assert.True(taken.IsWalkableByAmphibiousUnit(unit));
    }

    [Fact]
    public void TilesAreAdjacentWithinOneLevel()
    {
        IEntity tile = _board.Tile(1, 1), neighbour = _board.Tile(1, 2), far = _board.Tile(1, 3);
        // A tile counts as adjacent to itself, so callers that want neighbours alone must exclude
        // it.
        Assert.True(tile.IsAdjacentTo(tile));
        Assert.True(tile.IsAdjacentTo(neighbour));
        Assert.False(tile.IsAdjacentTo(far));
        // One adjacent tile in the list is enough.
        Assert.True(tile.IsAdjacentTo([far, neighbour]));
        // Position alone does not decide: the neighbour is now more than one level away and no
        // longer adjacent.
        neighbour.GetComponent<TileComponent>().Elevation = 2;
        Assert.False(tile.IsAdjacentTo(neighbour));
    }

    [Fact]
    public void EffectsAreOwnedOrSuffered()
    {
        IEntity owner = _board.AddUnit(_ann, _board.Tile(0, 0)), target = _board.AddUnit(_bob, _board.Tile(1, 0));
        var effect = _board.AddEffect(EffectType.Darkness, owner, target);
        Assert.Equal((true, false), (owner.IsOwnerOfEffect(_state, EffectType.Darkness, true), owner.IsTargetOfEffect(_state, EffectType.Darkness)));
        Assert.True(target.HasEffect(_state, EffectType.Darkness, true));
        effect.GetComponent<EffectComponent>().IsActive = false;
        Assert.False(target.HasEffect(_state, EffectType.Darkness, false));
        // For the owner the flag chooses between active effects and any state, so an inactive
        // effect is found with false. For the target an inactive effect does not count even then.
        Assert.Equal((false, true), (owner.HasEffect(_state, EffectType.Darkness, true), owner.HasEffect(_state, EffectType.Darkness, false)));
        Assert.Equal([effect], owner.GetOwnedEffects(_state));
        // None is not a wildcard; the overload without a type is the one that returns everything
        // owned, inactive effects included.
        Assert.Empty(owner.GetOwnedEffects(_state, EffectType.None));
    }

    [Fact]
    public void TeamsHaveTheirPlayersInOrder()
    {
        Assert.Equal([(_bob, TeamPlayerIndex.Player1), (_cid, TeamPlayerIndex.Player2)], _state.GetTeamPlayers(TeamId.Team2_DefaultEnemy));
        Assert.Equal((TeamId.Team2_DefaultEnemy, TeamPlayerIndex.Player2), _state.GetTeam(_cid));
        Assert.Equal([_bob, _cid], _state.GetEnemyPlayers(_ann, false));
        Assert.Equal([_bob, _cid, _environment], _state.GetEnemyPlayers(_ann, true));
        // To the environment the players of both teams are enemies. The flag only decides whether
        // the environment itself is listed among the enemies of others.
        Assert.Equal([_ann, _bob, _cid], _state.GetEnemyPlayers(_environment, false));
        Assert.Same(_cid, _state.GetPlayer(TeamId.Team2_DefaultEnemy, TeamPlayerIndex.Player2));
        // A team without players gives null and no exception.
        Assert.Null(_state.GetPlayer(TeamId.Team3));
    }

    [Fact]
    public void APlayerWithoutUnitsToComeIsDefeated()
    {
        var player = _ann.GetComponent<PlayerComponent>();
        var drafting = _ann.GetComponent<DraftingComponent>();
        Assert.True(_ann.IsPlayerDefeated(_state, false, false));
        drafting.AddUnitAvailableForDrafting("a");
        // With nothing on the board, a unit that can still be drafted keeps the player in the
        // game. Once drafting costs 1, that unit no longer saves the player.
        Assert.False(_ann.IsPlayerDefeated(_state, false, false));
        drafting.DraftingCost = 1;
        Assert.True(_ann.IsPlayerDefeated(_state, false, false));
        _board.AddUnit(_ann, _board.Tile(0, 0)).GetComponent<UnitComponent>().Traits.Add(UnitTrait.Summon);
        // A summoned unit on the board does not count unless the second argument is true.
        Assert.Equal((true, false), (_ann.IsPlayerDefeated(_state, false, false), _ann.IsPlayerDefeated(_state, true, false)));
        // A unit due to spawn in a later turn also averts defeat.
        player.AddUnitToSpawnInTurn(9, new());
        Assert.False(_ann.IsPlayerDefeated(_state, false, false));
    }

    [Fact]
    public void ALargeUnitKeepsItsShapeWhereItGoes()
    {
        var unit = _board.AddUnit(_ann, _board.Tile(1, 1), _board.Tile(1, 2), _board.Tile(2, 1));
        // The shape is kept relative to the main tile: 1/1, 1/2 and 2/1 become 3/1, 3/2 and 4/1
        // when that tile goes to 3/1. From 1/4 the second tile would be 1/5, off the board, so the
        // walk stops there and the third is not tried.
        var moved = unit.GetUnitPositionAtTile(_board.Tile(3, 1), _state);
        Assert.Equal([_board.Tile(3, 1), _board.Tile(3, 2), _board.Tile(4, 1)], moved.Tiles);
        // A tile beyond the edge ends the list.
        Assert.Equal([_board.Tile(1, 4)], unit.GetUnitPositionAtTile(_board.Tile(1, 4), _state).Tiles);
        // Beyond the board an entity look-up gives null, while an id look-up gives NO_ENTITY.
        Assert.Null(_state.GetTileAt(-1, 0));
        Assert.Equal(EntityId.NO_ENTITY, _state.GetMatchEntity().GetTileIdAt(5, 0));
    }

    [Fact]
    public void RemembersKillersAndFamilies()
    {
        IEntity unit = _board.AddUnit(_ann, _board.Tile(0, 0)), first = _board.AddUnit(_bob, _board.Tile(1, 0)), second = _board.AddUnit(_bob, _board.Tile(2, 0));
        unit.GetComponent<UnitComponent>().DeathCircumstances.AddRange([new() { Unit = second.Id }, new() { Unit = first.Id }, new() { Unit = second.Id }]);
        // The circumstances alone do not name a killer; that takes a unit that is really dead,
        // which health of 0 brings about below.
        Assert.Null(unit.GetKiller(_state));
        unit.GetComponent<HealthComponent>().RemainingValue = 0;
        Assert.Same(second, unit.GetKiller(_state));
        // A killer that appears twice in the circumstances is listed once.
        Assert.Equal([first, second], unit.GetKillers(_state));

        first.GetComponent<ChildComponent>().ParentId = unit.Id;
        second.GetComponent<ChildComponent>().ParentId = first.Id;
        // Parent and child links are stored separately. GetParent follows ParentId and
        // GetChildrenUnits reads ChildrenIds, so both have to be set.
        first.GetComponent<ParentComponent>().ChildrenIds.Add(second.Id);
        // With true the search climbs to the topmost ancestor, from second over first to unit, and
        // with false it stops at the direct parent.
        Assert.Equal((first, unit), (second.GetParent(_state, false), second.GetParent(_state, true)));
        Assert.Equal([second], first.GetChildrenUnits(_state));
    }

    [Fact]
    public void StatModifiersReachAbilitiesToo()
    {
        var unit = _board.AddUnit(_ann, _board.Tile(0, 0));
        var abilities = unit.GetComponent<ActiveAbilityComponent>();
        abilities.Add(ActiveAbilityType.NormalAttack, new(1, 50));
        abilities.Add(ActiveAbilityType.Burrowers, new(1, 50));
        // The level override reaches Burrowers but passes over NormalAttack, which stays at 1. The
        // multiplier of 50 is untouched in both.
        unit.ApplyStatModifier(new(StatType.ActiveAbilityLevel, StatPart.Override, 5));
        Assert.Equal([(1, 50), (5, 50)], abilities.Abilities.Select(ability => (ability.AbilityState.Level.GetValue(), ability.AbilityState.VariableMultiplierPercentage)));
        Assert.Throws<NotImplementedException>(() => unit.ApplyStatModifier(new(StatType.ActiveAbilityLevel, StatPart.Missing, 5)));
        // Ability levels can be written through the stat interface but not read, since a unit may
        // have several abilities and so no single level.
        Assert.Throws<NotImplementedException>(() => unit.GetStat(StatType.ActiveAbilityLevel, StatPart.Current));

        unit.ApplyStatModifier(new(StatType.Movement, StatPart.Initial, 3));
        unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Stationary);
        // Once the unit is Stationary, changes to its movement are ignored, so the 3 stays.
        unit.ApplyStatModifier(new(StatType.Movement, StatPart.Initial, 9));
        Assert.Equal(3, unit.GetStat(StatType.Movement, StatPart.Current));
        // An entity without the stat answers 0, so callers need not check for the component.
        Assert.Equal(0, _board.Tile(0, 0).GetStat(StatType.Attack, StatPart.Current));
        Assert.Equal(18, unit.GetFullStateUpdateTags().Count);

        unit.GetComponent<BlockDamageComponent>().Initialize(4);
        // Block damage depends on which source gave the block chance: entity 90 has its own entry,
        // 6, and 91 has none and falls back to the unit's own 4.
        unit.AddMultiValueStatEntry([new(StatType.BlockDamage, 6, (EntityId)90)]);
        Assert.Equal((6, 4), (unit.GetBlockDamageForBlockChance(new((EntityId)90, 1)), unit.GetBlockDamageForBlockChance(new((EntityId)91, 1))));
    }

    [Fact]
    public void AUnitIsUselessWithoutAnAttackOrAnAbility()
    {
        var unit = _board.AddUnit(_ann, _board.Tile(0, 0));
        var abilities = unit.GetComponent<ActiveAbilityComponent>();
        // A normal attack is worth nothing while the attack value is 0, so having one does not
        // make the unit useful.
        abilities.Add(ActiveAbilityType.NormalAttack, new(1));
        Assert.True(unit.IsUseless());
        abilities.Add(ActiveAbilityType.FloatingDeath_NormalAttack, new(1));
        Assert.False(unit.IsUseless());
        // An ability counts only as long as it can still be used. After that the unit needs an
        // attack value above 0.
        abilities.Abilities[ActiveAbilityType.FloatingDeath_NormalAttack].CanStillBeUsed = false;
        Assert.True(unit.IsUseless());
        unit.GetComponent<AttackComponent>().Initialize(1);
        Assert.False(unit.IsUseless());
    }

    [Fact]
    public void ATriggeredAbilityMayShareTheLevelOfAnother()
    {
        var unit = _board.AddUnit(_ann, _board.Tile(0, 0));
        unit.GetComponent<ActiveAbilityComponent>().Add(ActiveAbilityType.ValkyrieStrike, new(6));
        unit.GetComponent<TriggeredAbilityComponent>().Add(TriggeredAbilityType.HatefulAssault, new(3));
        // The triggered ability was never added. Its level comes from the active ValkyrieStrike,
        // 6, just as HatefulAssault_ExtraDamage takes the 3 of another triggered ability. Parry
        // has neither an entry nor such a source and gives null.
        Assert.Equal(6, unit.GetAbilityState(TriggeredAbilityType.ValkyrieStrike_Attack)!.Value.Level.GetValue());
        Assert.Equal(3, unit.GetAbilityState(TriggeredAbilityType.HatefulAssault_ExtraDamage)!.Value.Level.GetValue());
        Assert.Null(unit.GetAbilityState(TriggeredAbilityType.Parry));
    }
}
