/*
 * Builds sentences with DSLFactory and runs them in a small battle, to check what they do to
 * health, places, effects and memory and what they report afterwards. The constructor places two
 * units on either side; _unit acts as owner and caster, and _enemy is the target. Run carries a
 * step out in the battle and so changes it, while Holds and Calculate put a condition or an amount
 * to a context built for that call. Within a test the order matters, as later numbers often rest
 * on the damage, turns or places left by earlier steps.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>Sentences of the ability language in a battle of two against two.</summary>
public class SentenceTests
{
    private const ActiveAbilityType Ability = ActiveAbilityType.BladeOfOstrevan;

    private readonly Battle _battle = new();
    private readonly Piece _unit, _friend, _enemy, _other;

    public SentenceTests()
    {
        // The enemy at 4/5 is the one neighbour of _unit; the area, adjacency and push tests rest
        // on these places.
        _unit = _battle.Add(Battle.You, 4, 4);
        _friend = _battle.Add(Battle.You, 2, 2);
        _enemy = _battle.Add(Battle.Foe, 4, 5);
        _other = _battle.Add(Battle.Foe, 4, 7);
    }

    private DSLFactory DSL => _battle.DSL;

    private TargetsSelector Get(params Piece[] units) => DSL.Get([.. units.Select(unit => unit.Entity)]);
    /// <summary>
    /// Built anew on each use, so the current player is the one of that moment. No active target or
    /// damage profile is set, which some conditions depend on.
    /// </summary>
    private AbilityEntities Context => new(
        owner: _unit.Entity, caster: _unit.Entity, actor: _unit.Entity, target: _enemy.Entity, activePlayer: _battle.State.GetCurrentPlayer());
    private OperationResult Run(IAbilityBehaviour step) => _battle.Run(step, _unit, _enemy);
    private bool Holds(IAbilityTrigger condition) => condition.ShouldTrigger(Context, EventTriggerType.Custom);
    private int Calculate(IAmountFormula amount) => amount.Calculate(Context);

    [Fact]
    public void AttacksStrikeWithTheProfileAndTheHitsThatAreGiven()
    {
        Run(DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target + Get(_other), DSL.Direct(5), DamageProfileType.Physical, 2, Ability));
        Assert.Equal((90, 90), (_enemy.Health, _other.Health));
        Run(DSL.AttackWithAbilityDamage(DSL.Caster, DSL.Target, DSL.Direct(5), DSL.Direct(DamageProfileType.Physical), DSL.Direct(3), Ability));
        Assert.Equal(75, _enemy.Health);
        // With the profile and the number of hits left out there is a single hit, so 5 health is
        // lost.
        Run(DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, DSL.Direct(5), Ability));
        Assert.Equal(70, _enemy.Health);
        // The area leaves out the caster's own tile and does not reach 4/7, so the enemy at 4/5
        // alone loses health.
        Run(DSL.AbilityAreaDamage(DSL.Caster, DSL.SurroundingTiles(DSL.Caster, includeCenter: false), DSL.Direct(10), Ability, DamageType.Physical));
        Assert.Equal((60, 90, 100), (_enemy.Health, _other.Health, _unit.Health));
        // The candidates are the living enemies not hit so far, which leaves _other for the one
        // jump; both lose 10.
        Run(DSL.ChainAbilityDamage(DSL.Target, soFar => DSL.Enemies(DSL.Caster, DSL.AllAliveUnits() - soFar), DSL.One, DSL.Direct(10), Ability));
        Assert.Equal((50, 80), (_enemy.Health, _other.Health));
    }

    [Fact]
    public void WhatHasHappenedCanBeCounted()
    {
        // A normal attack of 10 leaves 5 of these 15, on which the non-lethal amount and the kill
        // below depend.
        _enemy.Entity.GetComponent<HealthComponent>().RemainingValue = 15;
        Run(DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, DSL.NormalAttackDamage(DSL.Caster), DamageProfileType.Physical, 1, Ability));

        Assert.Equal(1, Calculate(DSL.TimesReceivedAttackedThisTurn(DSL.Target)));
        Assert.Equal(0, Calculate(DSL.TimesReceivedAttackedThisTurn(DSL.Target, Get(_friend))));
        Assert.Equal((10, 10, 0), (
            Calculate(DSL.TotalDamageDealt(DSL.Caster)), Calculate(DSL.TotalDamageDealt(DSL.Caster, DSL.Target)),
            Calculate(DSL.TotalDamageDealt(DSL.Caster, Get(_other)))));
        Assert.Equal([_enemy.Entity], DSL.LastUnitAttackedBy(DSL.Caster).Select(Context));
        Assert.True(Holds(DSL.HasBeenAttackedThisTurn(DSL.Target)));
        Assert.True(Holds(DSL.HasTakenDamageOfDamageProfileThisTurnAmountOfTimes(DSL.Target, DamageProfileType.Physical, 1)));
        Assert.False(Holds(DSL.HasTakenDamageOfDamageProfileThisTurnAmountOfTimes(DSL.Target, DamageProfileType.Physical, 2)));
        // Striking in the name of an ability is not recorded as having used it.
        Assert.False(Holds(DSL.HasUsedActiveAbilityThisTurn(DSL.Caster)));
        // The amount is capped at one below the remaining 5, so 25 becomes 4.
        Assert.Equal(4, Calculate(DSL.NonLethalDamage(DSL.Target, DSL.Direct(25))));

        _battle.Strike(_unit, _enemy, 10);
        Assert.True(Holds(DSL.IsDead(DSL.Target) & DSL.IsKilledThisTurn(DSL.Target) & DSL.HasDeathReason(DSL.Target, DamageReason.Ability)));
        // Naming an effect narrows the question to deaths by that effect, and no effect killed
        // here.
        Assert.False(Holds(DSL.HasDeathReason(DSL.Target, DamageReason.Ability, EffectType.Fire)));
        Assert.Equal([_unit.Entity], DSL.Killer(DSL.Target).Select(Context));
        Assert.Equal(DamageProfileType.Physical, DSL.KillingDamageProfile(DSL.Target).Select(Context));
        // The profile is read from the context given here, not from the Physical strikes before.
        Assert.Equal(DamageProfileType.Flame, DSL.CurrentAttackDamageProfile().Select(new(damageProfile: DamageProfileType.Flame)));
    }

    [Fact]
    public void TurnsAreThoseOfAllWhoPlay()
    {
        _battle.Start();
        // With two players, two rounds are four turns. The end of the current player's next turn
        // is three away: this turn, the foe's and the next own one.
        Assert.Equal((4, 3), (Calculate(DSL.TurnsFromRounds(2)), Calculate(DSL.TurnsUntilEndOfCurrentPlayersNextTurn())));
        Assert.Equal((1, 2), (Calculate(DSL.TurnsUntilUnitOwnerTurn(DSL.Target)), Calculate(DSL.TurnsUntilUnitOwnerTurn(DSL.Caster))));
        // Order counts from 0, so the second player has 1; a missing unit gets the largest int and
        // so comes after all players.
        Assert.Equal((1, int.MaxValue), (Calculate(DSL.PlayerTurnOrder(DSL.Target)), Calculate(DSL.PlayerTurnOrder(DSL.None()))));
        Assert.True(Holds(DSL.IsOwnersTurn() & DSL.IsEnemyTurn(DSL.Target) & !DSL.IsEnemyTurn(DSL.Caster) & DSL.IsHumanPlayer(DSL.CurrentPlayer())));
        _battle.EndRound();
        Assert.Equal(2, Calculate(DSL.TotalTurnsFinished()));
    }

    [Fact]
    public void WhatIsMissingMakesMostConditionsFalse()
    {
        _battle.Start();
        // The first seven are given nothing, or a null profile, and hold all the same:
        // AmountIsZero finds zero entities, and the null profile matches a context without one.
        AbilityTrigger[] hold =
        [
            DSL.IsWounded(DSL.None()), DSL.IsTargetable(DSL.None()), DSL.IsObscured(DSL.Caster, DSL.None()), DSL.AmountIsZero(DSL.None()),
            DSL.IsSameFaction(DSL.Caster, DSL.None()), DSL.AreEnemies(DSL.Caster, DSL.None()), DSL.DamageProfileIs((DamageProfileType?)null),
            DSL.AreEnemies(DSL.Caster, DSL.Target), DSL.IsAdjacent(DSL.Caster, DSL.Target), DSL.HasAdjacentEnemies(DSL.Caster, DSL.Caster, false),
        ];
        // A missing unit fails even the negated flag check. IsSameFaction depends on the side: it
        // holds with the second unit missing but not with the first. Adding _other, which is not
        // adjacent, is enough to fail IsAdjacent.
        AbilityTrigger[] doNot =
        [
            DSL.DoesNotHaveFlag(DSL.None(), UnitFlag.Dead), DSL.AreFriends(DSL.Caster, DSL.None()), DSL.IsAdjacent(DSL.Caster, DSL.None()),
            DSL.IsAdjacent(DSL.Caster, Get(_enemy, _other)), DSL.IsSameFaction(DSL.None(), DSL.Caster), DSL.IsWounded(DSL.Caster), DSL.WasBlock(),
            DSL.IsDamageEventOverkilledTarget(), DSL.DamageProfileIs(DamageProfileType.Physical), DSL.IsNormalAttack(),
            DSL.CurrentAttackDamageProfilesContain(DamageProfileType.Physical), DSL.CanUseAbility(DSL.Caster, Ability),
        ];
        Assert.All(hold, condition => Assert.True(Holds(condition), $"{Array.IndexOf(hold, condition)}"));
        Assert.All(doNot, condition => Assert.False(Holds(condition), $"{Array.IndexOf(doNot, condition)}"));
    }

    /// <summary>
    /// An excluded profile cancels one use, not all: two Physical with one excluded leave one, so
    /// the answer is true.
    /// </summary>
    [Theory]
    [InlineData(new[] { DamageProfileType.Physical }, new[] { DamageProfileType.Physical }, false)]
    [InlineData(new[] { DamageProfileType.Physical, DamageProfileType.Physical }, new[] { DamageProfileType.Physical }, true)]
    [InlineData(new[] { DamageProfileType.Physical, DamageProfileType.Flame }, new[] { DamageProfileType.Flame }, true)]
    [InlineData(new DamageProfileType[0], new[] { DamageProfileType.Flame }, false)]
    public void DamageBesideTheExcluded(DamageProfileType[] used, DamageProfileType[] excluded, bool expected)
    {
        var context = Context with { UsedDamageProfiles = [.. used] };
        Assert.Equal(expected, IsThereMore(includeNotApplied: true));
        Assert.False(IsThereMore(includeNotApplied: false));

        bool IsThereMore(bool includeNotApplied) =>
            DSL.CurrentAttackDamageProfilesContainOtherThan(excluded, includeNotApplied).ShouldTrigger(context, EventTriggerType.Custom);
    }

    [Fact]
    public void UnitsHaveOneMemoryForActiveAndOneForTriggeredAbilities()
    {
        AbilityOrEffect active = Ability, other = ActiveAbilityType.Heal, triggered = TriggeredAbilityType.Parry;
        for (int i = 0; i < 2; i++) Run(DSL.AddPersistentData(active, DSL.Owner, DSL.Get("12"), DSL.Two));
        // Two runs add 2 each, giving 4. The other active ability reads the same 4, and the number
        // 12 finds the key written as text, while the triggered ability still has 0.
        Assert.Equal((4, 4, 0), (
            Calculate(DSL.GetPersistentData(active, DSL.Owner, "12")), Calculate(DSL.GetPersistentData(other, DSL.Owner, DSL.Direct(12))),
            Calculate(DSL.GetPersistentData(triggered, DSL.Owner, "12"))));
        Run(DSL.SetPersistentData(active, DSL.Owner, DSL.Get("12"), DSL.No) & DSL.AddToPersistentDataList(triggered, DSL.Owner, DSL.One, DSL.Direct(7)));
        Assert.False(Holds(DSL.IsPersistentData(active, DSL.Owner, DSL.Get("12"))));
        Assert.True(Holds(DSL.IsInPersistentDataList(triggered, DSL.Owner, DSL.One, DSL.Direct(7))));
        Assert.False(Holds(DSL.IsInPersistentDataList(triggered, DSL.Owner, DSL.One, DSL.Direct(8))));
    }

    [Fact]
    public void ConfiguredNumbersFollowTheLevelOfTheAbility()
    {
        var config = new AbilityConfiguration(AbilityConstantType.chance, 30);
        // Values follow the levels from 1, so level 2 reads 20.
        config.Add(AbilityVariableType.dmg, [10, 20, 30]);
        _battle.Configuration.Abilities.Add(Ability, config);
        _unit.Entity.GetComponent<ActiveAbilityComponent>().Add(Ability, new(2));

        Assert.Equal(20, Calculate(DSL.ConfigVar(Ability, DSL.Caster, AbilityVariableType.dmg)));
        // The target lacks the ability, which counts as 0, whereas a variable missing from the
        // configuration throws.
        Assert.Equal(0, Calculate(DSL.ConfigVar(Ability, DSL.Target, AbilityVariableType.dmg)));
        var bySelector = DSL.ConfigVar(AbilityVariableType.dmg, DSL.AbilityState(DSL.Caster, Ability), config);
        Assert.Equal((20, 30), (Calculate(bySelector), Calculate(DSL.ConfigVar(AbilityVariableType.dmg, new AbilityState(3), config))));
        // The formula looks the state up at each calculation, so the same bySelector drops from 20
        // to 10 with the level.
        _unit.Entity.GetComponent<ActiveAbilityComponent>().Abilities[Ability].SetLevel(1);
        Assert.Equal((10, 1), (Calculate(bySelector), Calculate(DSL.AbilityLevelAmount(DSL.Caster, Ability))));
        Assert.Equal(30, Calculate(DSL.ConfigConst(AbilityConstantType.chance, config)));
        Assert.Throws<KeyNotFoundException>(() => Calculate(DSL.ConfigVar(AbilityVariableType.minDmg, new AbilityState(1), config)));
    }

    [Fact]
    public void WhomAnAttackKillsComesFirst()
    {
        var third = _battle.Add(Battle.Foe, 6, 6);
        _other.Entity.GetComponent<HealthComponent>().RemainingValue = 10;
        third.Entity.GetComponent<HealthComponent>().RemainingValue = 10;
        // The 10 damage kills the two units with 10 health, so they move ahead of the enemy with
        // 100; between themselves they keep the given order.
        Assert.Equal(
            [_other.Entity, third.Entity, _enemy.Entity],
            DSL.SortTargetsByDamagePredictionSelector(
                DSL.Caster, Get(_enemy, _other, third), null!, DSL.Direct(10), DSL.One, DSL.Direct(DamageProfileType.Physical)).Select(Context));
        // Damage to a friend counts as negative.
        Assert.Equal(-10, Calculate(Prediction(Get(_friend), false)));
        // The same 10 damage is worth 10 on a survivor and 30 where it kills.
        Assert.Equal((10, 30), (Calculate(Prediction(Get(_enemy), true)), Calculate(Prediction(Get(_other), true))));

        IAmountFormula Prediction(TargetsSelector defender, bool prioritizeKills) =>
            DSL.DamagePredictionFormula(DSL.Caster, defender, null!, DSL.Direct(10), DSL.One, DamageProfileType.Physical, prioritizeKills);
    }

    [Fact]
    public void EffectsAreAddedOnceAndThenRaisedOrReplaced()
    {
        // Building the step changes nothing yet. When it runs, the owner's effect, added in
        // between, rises from 1 to 3, and the friend, who has none, gets one at level 2.
        var raise = DSL.AddEffectOrIncreaseLevel(EffectType.Neuroparasite, null, DSL.Owner, Get(_unit, _friend), DSL.Two);
        Run(DSL.AddEffect(EffectType.Neuroparasite, null, DSL.Owner));
        Run(raise);
        Assert.Equal((3, 2), (Calculate(DSL.EffectLevel(DSL.Owner)), Calculate(DSL.EffectLevel(Get(_friend)))));
        Assert.Equal([_unit.Entity, _unit.Entity], DSL.EffectSource(DSL.EffectFromOwner(Get(_unit, _friend), EffectType.Neuroparasite)).Select(Context));
        Assert.Equal([_unit.Entity, _friend.Entity], DSL.OwnerOfEffect(DSL.EffectsFromUnitSource(DSL.Owner, EffectType.Neuroparasite)).Select(Context));

        const EffectType good = EffectType.Test_PositiveUnitEffect;
        Run(DSL.AddEffect(good, null, DSL.Target, 3) & DSL.ChangeEffectTurns(DSL.Target, good, DSL.Two));
        var lengthened = DSL.EffectFromOwner(DSL.Target, good).SelectFirst(Context)!;
        Assert.Equal(5, lengthened.GetComponent<EffectComponent>().RemainingTurns);

        // The first 3 creates the effect, the second keeps the same entity, and 5 puts another in
        // its place. The bonuses do not add up: damage is 13, 13, then 15.
        foreach (int amount in new[] { 3, 3, 5 })
        {
            var before = DSL.EffectFromOwner(DSL.Target, EffectType.StatModifier).SelectFirst(Context);
            Run(DSL.AddOrUpdateStaticStatModifierEffect(DSL.Target, EffectType.StatModifier, StatType.Attack, DSL.Direct(amount)));
            Assert.Equal(10 + amount, _enemy.Damage);
            Assert.Equal(before != null && amount == 3, before == DSL.EffectFromOwner(DSL.Target, EffectType.StatModifier).SelectFirst(Context));
        }
    }

    [Fact]
    public void StepsForEachUnitAndThoseThatRaiseStats()
    {
        // AddHealth raises the maximum together with the current value, so the owner ends at 120
        // of 120.
        Run(DSL.Foreach(Get(_friend, _unit), unit => DSL.If(DSL.Contains(unit, DSL.Owner), DSL.AddHealth(unit, DSL.Direct(20)))));
        Assert.Equal((120, 120, 100), (_unit.Health, _unit.MaxHealth, _friend.Health));
        // This form passes no unit to the step, so the step reads ActiveTarget, which Foreach sets
        // in turn.
        Run(DSL.Foreach(Get(_friend, _unit), DSL.ChangeStat(DSL.ActiveTarget, new(StatType.Health, StatPart.Current), ChangeStatMode.Remove, DSL.Direct(30))));
        Assert.Equal((90, 70), (_unit.Health, _friend.Health));
        // The owner counts among its own friends and is healed as well.
        Run(DSL.Heal(DSL.Owner, DSL.Friends(DSL.Owner, DSL.AllAliveUnits()), DSL.Direct(10)));
        Assert.Equal((100, 80), (_unit.Health, _friend.Health));
    }

    [Fact]
    public void PushedAndSpawnedUnitsStandWhereTheyShould()
    {
        _battle.Define("Wolf");
        // The push leads away from the caster at 4/4, from 4/5 to 4/6.
        Run(DSL.PushUnit(DSL.Caster, DSL.Target));
        Assert.Equal("4/6", _enemy.Place);
        Run(DSL.SwitchPosition(DSL.Caster, Get(_friend)));
        Assert.Equal(("2/2", "4/4"), (_unit.Place, _friend.Place));
        // After the switch the caster stands at 2/2 with no unit beside it, so the two wolves are
        // the units found around it, in the order they were spawned.
        var wolves = Run(DSL.Spawn(DSL.Caster, DSL.First(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Caster)), 2), "Wolf", default)).SpawnedUnits!;
        Assert.Equal(wolves, DSL.Units(DSL.AdjacentTiles(DSL.Caster), unique: true).Select(Context));
        // Spawned units count as children of the unit that spawned them, which is how the kill
        // finds both wolves.
        Run(DSL.Kill(DSL.Caster, DSL.Children(DSL.Caster)));
        Assert.All(wolves, wolf => Assert.False(wolf.IsAlive(_battle.State)));
    }
}
