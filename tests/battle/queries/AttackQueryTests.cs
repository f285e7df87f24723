/*
 * Checks AttackQuery, its caching wrapper and the keys of remembered results on a small battle
 * with three units. The constructor ties a real query to a test ability, the spear, while the
 * abilities database and the movement scores are fakes. Tests then alter components, flags or the
 * spear and ask the query again, so each answer comes from the state at that moment. xUnit builds
 * everything anew for each test and each row of a theory, so no change leaks into the next.
 */
using KalnBattle.AI;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>A soldier with a spear that reaches two tiles, an enemy to the north and one far off.</summary>
public class AttackQueryTests
{
    private const ActiveAbilityType Attack = ActiveAbilityType.Brem_NormalAttack, Throw = ActiveAbilityType.BladeOfOstrevan;

    private readonly Battle _battle = new();
    private readonly Piece _soldier, _near, _far;
    private readonly Spear _spear = new();
    private readonly Fake<IAbilitiesDatabase> _abilities = Fake<IAbilitiesDatabase>.New();
    private readonly Fake<IUtility> _utility = Fake<IUtility>.New();
    private readonly AttackQuery _query;

    public AttackQueryTests()
    {
        // The enemies stand at different distances: with a reach of two, the soldier gets the one
        // two rows away but not the one four columns away.
        _soldier = _battle.Add(Battle.You, 4, 4, unit => unit.ActiveAbilities = [Attack, Throw]);
        _near = _battle.Add(Battle.Foe, 4, 6);
        _far = _battle.Add(Battle.Foe, 8, 4);
        _battle.Start();
        var runner = _battle.Runner;
        // Returns the spear for whatever type is asked, so differences between Attack and Throw
        // come from the query and not from the ability.
        _abilities.On(nameof(IAbilitiesDatabase.GetActive), _ => _spear);
        // The last argument matters for the tests that mark an ability as used in this turn.
        _query = new(_battle.State, new NullLogger(), canUseAbilitiesMultipleTimesPerTurn: false);
        _query.Initialize(_abilities.Object, _utility.Object, runner.OperationProcessor);
        // Query and spear need each other. The query gets the spear only when it asks the
        // database, so it can be built first and then passed in here.
        _spear.Init(
            Throw, _battle.State, runner.InternalBattleQuery, _query, null, null!, runner.MovementQuery, runner.TargetingQuery, runner.EffectsQuery,
            runner.OperationProcessor, new NullLogger());
    }

    private UnitPosition Here => _soldier.Entity.GetUnitPosition(_battle.State);

    private UnitPosition At(int column, int row) => new(_battle.Tile(column, row));

    private OrderedSet<IEntity> Tiles(params (int Column, int Row)[] places) => new(places.Select(place => _battle.Tile(place.Column, place.Row)));

    private ActiveAbility Entry(ActiveAbilityType type) => _soldier.Entity.GetComponent<ActiveAbilityComponent>().Abilities[type];

    /// <summary>
    /// TargetingRule.None means that nothing speaks against the target; another value names the
    /// rule that was broken.
    /// </summary>
    private TargetingRule Reason(ActiveAbilityType type) => _query.GetInvalidTargetReason(_soldier.Entity, Here, _near.Entity, type).Type;

    [Fact]
    public void AbilitiesAreAskedAsIfTheUnitStoodThere()
    {
        Assert.Equal([_near.Entity], _query.GetValidTargets(_soldier.Entity, Here, Throw).AllTargets);
        // From 7/4 the far enemy is one column away and the near one out of reach, so the answer
        // must follow the given position and not the real one.
        Assert.Equal([_far.Entity], _query.GetValidTargets(_soldier.Entity, At(7, 4), Throw).AllTargets);
        // Asking about another position must leave the unit where it is.
        Assert.Equal("4/4", _soldier.Place);
        Assert.True(_query.HasValidTargets(_soldier.Entity, At(7, 4), Throw));
        Assert.False(_query.HasValidTargets(_soldier.Entity, At(1, 1), Throw));
        // One good tile is enough: 1/1 reaches nobody, 7/4 reaches the far enemy.
        Assert.True(_query.CanAttackAnyUnitFromAnyTileWithAnyAbility(_soldier.Entity, Tiles((1, 1), (7, 4))));
        Assert.False(_query.CanAttackAnyUnitFromAnyTileWithAnyAbility(_soldier.Entity, Tiles((1, 1))));
        foreach (var flag in new[] { UnitFlag.TurnFinished, UnitFlag.ActiveAbilityUsed })
        {
            _soldier.Entity.GetComponent<UnitFlagsComponent>().Add(flag);
            Assert.False(_query.CanAttackAnyUnitFromAnyTileWithAnyAbility(_soldier.Entity, Tiles((7, 4))));
            // Taken off again so that the second round shows its own flag alone to be enough.
            _soldier.Entity.GetComponent<UnitFlagsComponent>().Remove(flag);
        }
        // On a hexagonal grid two rings around a tile hold 6 + 12 = 18 tiles, without the tile
        // itself. The normal attack is left out, so only Throw counts.
        Assert.Equal(18, _query.GetAllTilesInAbilityRange(_soldier.Entity, Tiles((4, 4)), includeNormalAttack: false).Count);
    }

    /// <summary>What is shown as in reach of an enemy is what it can still do.</summary>
    [Theory]
    [InlineData("", 18)]
    [InlineData("spent", 0)]
    [InlineData("switched off", 0)]
    [InlineData("used in this turn", 0)]
    public void AnAbilityThatIsSpentReachesNobody(string what, int tiles)
    {
        if (what == "spent") Entry(Throw).AmountOfTimesUsed = 1;
        _spear.IsOff = what == "switched off";
        // An ability counts as used in this turn when its stamp equals the number of turns ended
        // so far.
        if (what == "used in this turn") Entry(Throw).UnresetedLastTurnUsed = _battle.State.GetMatchTurn().GetAmountOfTurnsEnded(0);
        Assert.Equal(tiles, _query.GetAllTilesInAbilityRange(_soldier.Entity, Tiles((4, 4)), includeNormalAttack: false).Count);
    }

    [Fact]
    public void SomeAbilitiesAreForOnceATurn()
    {
        // Both get the same stamp, but only Throw is refused: the once-a-turn limit does not hold
        // for the normal attack.
        Entry(Throw).UnresetedLastTurnUsed = Entry(Attack).UnresetedLastTurnUsed = _battle.State.GetMatchTurn().GetAmountOfTurnsEnded(0);
        Assert.Equal((TargetingRule.AlreadyUseThisTurn, TargetingRule.None), (Reason(Throw), Reason(Attack)));
        Assert.Empty(_query.GetValidTargets(_soldier.Entity, Here, Throw).AllTargets);
        Entry(Attack).CanStillBeUsed = false;
        // An ability that can no longer be used and one the soldier does not have are refused for
        // the same reason.
        Assert.Equal((TargetingRule.ValidRequest, TargetingRule.ValidRequest), (Reason(Attack), Reason(ActiveAbilityType.Heal)));
    }

    [Fact]
    public void ManyPositionsAreSearchedOneStepEach()
    {
        var steps = _query.GetValidTargetsInSteps(_soldier.Entity, [At(7, 4), At(1, 1), Here], Throw);
        List<ValidTargets?> found = [];
        while (steps.MoveNext()) found.Add(steps.Current);
        // Each of the three positions gives a null step, and only the fourth step carries the
        // result.
        Assert.Equal([null, null, null], found[..^1]);
        // Targets come in the order of the positions: 7/4 finds the far enemy, 1/1 nobody, the
        // soldier's own place the near one.
        Assert.Equal([_far.Entity, _near.Entity], found[^1]!.AllTargets);
        Assert.Equal([_near.Entity], found[^1]!.GetTargetsByPosition(Here));
        Assert.Empty(_query.GetValidTargets(_soldier.Entity, new OrderedSet<UnitPosition>(), Throw).AllTargets);
    }

    [Fact]
    public void TheFirstOfEquallyGoodTilesIsTheBest()
    {
        // 1/1 has the highest score but cannot reach the target. Of the two tiles with 3, 5/5
        // stands first and must win, so the order of these entries matters.
        Dictionary<IEntity, int> scores = new() { [_battle.Tile(1, 1)] = 9, [_battle.Tile(4, 4)] = 1, [_battle.Tile(5, 5)] = 3, [_battle.Tile(4, 5)] = 3 };
        _utility.On(nameof(IUtility.EvaluateMovement), arguments => (Fix64)scores[((UtilityMovementCase)arguments[0]!).MovementTile]);
        var tiles = new OrderedSet<IEntity>(scores.Keys);
        Assert.Same(_battle.Tile(5, 5), _query.GetBestTileToAttackFrom(_soldier.Entity, tiles, _near.Entity, Throw));
        Assert.Null(_query.GetBestTileToAttackFrom(_soldier.Entity, Tiles((1, 1)), _near.Entity, Throw));
    }

    [Fact]
    public void RememberedTargetsAreFoundWithoutAllocationsAndCannotBeChanged()
    {
        var cached = new CachedAttackQuery(_query);
        // Clearing the returned set must not empty what the cache remembers, as the next line
        // shows.
        cached.GetValidTargets(_soldier.Entity, Here, Throw).AllTargets.Clear();
        Assert.Equal([_near.Entity], cached.GetValidTargets(_soldier.Entity, Here, Throw).AllTargets);

        // Held in locals so that building the position is not counted among the allocations.
        var (unit, position) = (_soldier.Entity, Here);
        // A first call before measuring, so that work done only once stays out of the count.
        cached.HasValidTargets(unit, position, Throw);
        long before = GC.GetAllocatedBytesForCurrentThread();
        bool found = true;
        // Gathers the answers without an assertion in the loop, which could allocate by itself.
        for (int i = 0; i < 100; i++) found &= cached.HasValidTargets(unit, position, Throw);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.True(found);
        // Two requests for targets and 101 yes-or-no questions so far have cost a single search.
        Assert.Equal(1, _spear.Searches);

        cached.Invalidate();
        Assert.True(cached.HasValidTargets(unit, position, Throw));
        Assert.Equal(2, _spear.Searches);
    }

    [Fact]
    public void PositionsWithAnotherMainTileAreRememberedApart()
    {
        IEntity a = _battle.Tile(0, 0), b = _battle.Tile(0, 1);
        var key = new ValidTargetsKey(_soldier.Id, new(a), Throw);
        Assert.Equal(key, new(_soldier.Id, new(a), Throw));
        Assert.NotEqual(key, new(_soldier.Id, new(a), Attack));
        // The same two tiles in another order make another position, so the keys must differ, or
        // one position would get the answer remembered for the other.
        Assert.NotEqual(new(_soldier.Id, new([a, b]), Throw), new ValidTargetsKey(_soldier.Id, new([b, a]), Throw));
        Assert.NotEqual(new(_soldier.Id, _near.Id, new([a, b]), false), new DamagePredictionKey(_soldier.Id, _near.Id, new([b, a]), false));
        Assert.NotEqual(new(_soldier.Id, _near.Id, new(a), false), new DamagePredictionKey(_soldier.Id, _near.Id, new(a), true));
    }

    [Theory]
    [InlineData(100, false, false, false, true)]
    [InlineData(90, true, false, false, true)]
    [InlineData(90, false, true, false, true)]
    public void MachinesAreRepairedAndPeopleHealed(int health, bool isHealable, bool isRepairable, bool hasStatsMissing, bool isRepairableWhole)
    {
        var unit = _near.Entity;
        unit.GetComponent<HealthComponent>().RemainingValue = health;
        // Full health is also given to a machine, so the first row shows one with nothing to
        // repair.
        if (isRepairable || health == 100) unit.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Mechanical);
        Assert.Equal(isHealable, _query.EntityCanBeHealed(unit, HealScope.Unit, removeEffects: false));
        Assert.Equal(isRepairable, _query.EntityCanBeRepaired(unit, HealScope.Unit, hasStatsMissing: true, removeEffects: false));
        // With hasStatsMissing false, damage is no longer required: the undamaged machine of the
        // first row passes here although it failed above. The person in the second row is still
        // refused.
        Assert.Equal(isRepairableWhole && !isHealable, _query.EntityCanBeRepaired(unit, HealScope.Unit, hasStatsMissing, removeEffects: false));
    }

    /// <summary>"Cleanse" and "overhaul" also take away what harms somebody.</summary>
    [Theory]
    [InlineData("", "")]
    [InlineData("wounded", "heal cleanse")]
    [InlineData("poisoned", "cleanse")]
    [InlineData("dented", "armour")]
    [InlineData("wounded Mechanical", "repair overhaul")]
    [InlineData("dented Mechanical", "repair overhaul armour")]
    [InlineData("poisoned Mechanical", "overhaul")]
    [InlineData("wounded Object", "")]
    [InlineData("wounded NonHealable", "")]
    [InlineData("wounded dented cursed", "armour")]
    [InlineData("wounded cursed Mechanical", "")]
    [InlineData("wounded dented imprisoned", "")]
    [InlineData("wounded dented imprisoned Mechanical", "")]
    public void WhoCanBeHelped(string state, string expected)
    {
        var unit = _near.Entity;
        // Gives the unit full armour, so that armour is missing only in rows with "dented".
        unit.GetComponent<ArmorComponent>().Initialize(10);
        // Words add up, so a row can join damage, a trait and a hindrance. A word without a branch
        // of its own must be the name of a UnitTrait, or Enum.Parse throws.
        foreach (var word in state.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (word == "wounded") unit.GetComponent<HealthComponent>().RemainingValue = 50;
            else if (word == "dented") unit.GetComponent<ArmorComponent>().RemainingValue = 5;
            else if (word == "poisoned") unit.GetComponent<UnitComponent>().NegativeUnitEffects.Add(_far.Id);
            else if (word == "cursed") unit.GetComponent<HealthComponent>().HealBlockers.Add(_far.Id, new(_far.Id));
            else if (word == "imprisoned") unit.GetComponent<ShieldComponent>().Initialize(1);
            else unit.GetComponent<UnitComponent>().Traits.Add(Enum.Parse<UnitTrait>(word));
        }
        (string Help, bool IsPossible)[] helps =
        [
            ("heal", _query.EntityCanBeHealed(unit, HealScope.Unit, removeEffects: false)), ("cleanse", _query.EntityCanBeHealed(unit, HealScope.Unit, removeEffects: true)),
            ("repair", _query.EntityCanBeRepaired(unit, HealScope.Unit, hasStatsMissing: true, removeEffects: false)),
            ("overhaul", _query.EntityCanBeRepaired(unit, HealScope.Unit, hasStatsMissing: true, removeEffects: true)), ("armour", _query.EntityCanHaveArmorRestored(unit)),
        ];
        // The expected words must stand in the order of the list above, since filtering keeps that
        // order.
        Assert.Equal(expected, string.Join(' ', helps.Where(help => help.IsPossible).Select(help => help.Help)));
    }

    [Fact]
    public void SquadsHealOnlyTheirLivingMembers()
    {
        var unit = _near.Entity;
        unit.GetComponent<HealthComponent>().Initialize(10);
        unit.GetComponent<NumberOfMembersComponent>().Initialize(3);
        // At 7 of 10 the unit as a whole lacks health but no living member does; at 6 one of them
        // is hurt. A split into 4, 3 and 3 fits this, as 4 + 3 = 7 fills two members exactly.
        unit.GetComponent<HealthComponent>().RemainingValue = 7;
        Assert.True(_query.EntityCanBeHealed(unit, HealScope.Unit, false));
        Assert.False(_query.EntityCanBeHealed(unit, HealScope.UnitMember, false));
        unit.GetComponent<HealthComponent>().RemainingValue = 6;
        Assert.True(_query.EntityCanBeHealed(unit, HealScope.UnitMember, false));
    }

    /// <summary>
    /// Uses the targeting of the base class with a reach of two and enemies as targets, and adds
    /// only a switch and a counter.
    /// </summary>
    private sealed class Spear() : AActiveAbility(
        new(false, TargetingRange.CustomRange(2), RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.DirectTargetAttack)
    {
        public int Searches;
        public bool IsOff;

        public override bool IsDisabled(IEntity caster) => IsOff;

        public override ValidTargets GetValidTargets(IEntity caster, UnitPosition casterPosition)
        {
            // Counts real searches, which tells an answer from the cache from a new one.
            Searches++;
            return base.GetValidTargets(caster, casterPosition);
        }

        protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) { }
    }
}
