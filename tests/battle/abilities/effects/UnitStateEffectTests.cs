/*
 * Units in a fresh battle are given an effect, and the tests look at their movement, flags and
 * blocked abilities and at the health a hit costs. Hit is the common measure: it runs one attack
 * and returns the health lost, so each reduction shows up as a plain number. Ability numbers go
 * into the configuration before the battle starts, and effects are attached afterwards. Ended
 * turns, ended rounds, raised events or moves then show when a state is renewed or lost. The test
 * framework creates the class anew for each test, so no battle is shared.
 */
namespace KalnBattle.Tests;

/// <summary>Effects that put a unit into a state for a while, or remember what has happened to it.</summary>
public class UnitStateEffectTests
{
    private const ActiveAbilityType Ability = ActiveAbilityType.MartialInspiration;

    private readonly Battle _battle = new();

    /// <summary>
    /// Hit uses this ability unless told otherwise, so it needs a configuration in each test. Its
    /// range type makes it a melee attack.
    /// </summary>
    public UnitStateEffectTests() =>
        _battle.Configuration.Abilities.Add(ActiveAbilityType.Brem_NormalAttack, new AbilityConfiguration { AttackRangeType = AttackRangeType.Melee });

    private DSLFactory DSL => _battle.DSL;

    /// <summary>
    /// Returns what reached the target's health, after armour, reductions and shield, so a hit that
    /// a shield swallows counts as 0. The damage is really dealt. Several calls in one assertion
    /// run from left to right and build on each other, and their order is part of what is tested.
    /// </summary>
    private int Hit(Piece attacker, Piece target, int damage = 10, int hits = 1, ActiveAbilityType ability = ActiveAbilityType.Brem_NormalAttack,
        DamageProfileType profile = DamageProfileType.Physical)
    {
        var health = target.Health;
        _battle.Run(
            DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, DSL.Direct(damage), profile, hits, ability), attacker, target, ability);
        return health - target.Health;
    }

    /// <summary>
    /// Takes constants written as text. Numbers of the variable kind are lists of integers and are
    /// added to a configuration directly in the tests that need them.
    /// </summary>
    private static AbilityConfiguration Numbers(params (AbilityConstantType Constant, string Value)[] numbers)
    {
        var config = new AbilityConfiguration();
        foreach (var (constant, value) in numbers) config.Add(constant, value);
        return config;
    }

    /// <summary>
    /// The stunned movement of 1 is an upper limit and not a new value: a unit with 3 falls to 1,
    /// while one with 0 stays at 0. Damage dealt is halved from 10 to 5. An immune unit keeps its
    /// movement, its damage and its abilities.
    /// </summary>
    [Theory]
    [InlineData(3, null, 1, 5)]
    [InlineData(0, null, 0, 5)]
    [InlineData(3, UnitTrait.Immune, 3, 10)]
    public void AStunSlowsWeakensAndBlocks(int movement, UnitTrait? trait, int movementWhileStunned, int damageWhileStunned)
    {
        var unit = _battle.Add(Battle.You, 4, 4, configuration =>
        {
            configuration.Movement = movement;
            if (trait is { } given) configuration.Traits.Add(given);
        });
        var enemy = _battle.Add(Battle.Foe, 4, 5);
        _battle.Start();
        _battle.Runner.InternalBattleQuery.AddOrSetEffectConfig(EffectConfigType.StunnedMovement, 1);
        _battle.Runner.InternalBattleQuery.AddOrSetEffectConfig(EffectConfigType.StunnedDmgReductionPct, 50);
        _battle.AddEffect(unit.Entity, EffectType.Stunned, turns: 2);
        // The last number is the enemy's hit on the stunned unit. It stays at 10, because a stun
        // weakens what the unit deals and not what it takes.
        Assert.Equal((movementWhileStunned, damageWhileStunned, 10), (unit.Movement, Hit(unit, enemy), Hit(enemy, unit)));
        // Only active abilities are blocked, and only for a unit that is not immune. The normal
        // attack stays open in each case.
        Assert.Equal(trait == null, unit.Entity.GetComponent<ActiveAbilityComponent>().ActiveAbilitiesAreBlocked());
        Assert.False(unit.Entity.GetComponent<ActiveAbilityComponent>().NormalAttackIsBlocked());

        // A stun given for two turns is over after one full round.
        _battle.EndRound();
        Assert.Equal((movement, 10, false), (unit.Movement, Hit(unit, enemy), unit.Entity.GetComponent<ActiveAbilityComponent>().ActiveAbilitiesAreBlocked()));
    }

    /// <summary>
    /// Pinning takes 2 from a movement of 3 and 30 percent from 10 damage, which leaves 1 and 7. A
    /// unit with the BulwarkArmour trait keeps all 3 of its movement.
    /// </summary>
    [Fact]
    public void PinningSlowsAndWeakens()
    {
        // A reduction of 0 keeps the armour itself from changing any damage here, so the trait
        // matters only for the pinning.
        _battle.Configuration.Abilities.Add(
            TriggeredAbilityType.BulwarkArmour, Numbers((AbilityConstantType.dmgPctReduction, "0"), (AbilityConstantType.excludedDamageProfiles, "Psychic")));
        var unit = _battle.Add(Battle.You, 4, 4);
        var enemy = _battle.Add(Battle.Foe, 4, 5);
        var armoured = _battle.Add(Battle.You, 5, 4, configuration => configuration.Traits.Add(UnitTrait.BulwarkArmour));
        _battle.Start();
        _battle.Runner.InternalBattleQuery.AddOrSetEffectConfig(EffectConfigType.pinnedMovementReduction, 2);
        _battle.Runner.InternalBattleQuery.AddOrSetEffectConfig(EffectConfigType.pinnedDmgReductionPct, 30);
        _battle.AddEffect(unit.Entity, EffectType.Pinned, turns: 2);
        _battle.AddEffect(armoured.Entity, EffectType.Pinned, turns: 2);
        Assert.Equal((1, 7, 3), (unit.Movement, Hit(unit, enemy), armoured.Movement));
        _battle.EndRound();
        Assert.Equal((3, 10), (unit.Movement, Hit(unit, enemy)));
    }

    /// <summary>
    /// The first hit to reach health is cut by 40 percent and uses the protection up until a turn
    /// ends. Both the end of your turn and the end of the foe's turn bring it back.
    /// </summary>
    [Fact]
    public void BulwarkArmourHoldsUntilAHitGetsThrough()
    {
        _battle.Configuration.Abilities.Add(
            TriggeredAbilityType.BulwarkArmour, Numbers((AbilityConstantType.dmgPctReduction, "-40"), (AbilityConstantType.excludedDamageProfiles, "Psychic")));
        var unit = _battle.Add(Battle.Foe, 4, 4);
        var enemy = _battle.Add(Battle.You, 4, 5);
        _battle.Start();
        _battle.AddEffect(unit.Entity, EffectType.BulwarkArmour_ReduceDmg, turns: 99);
        _battle.EndRound();
        // Two equal hits in a row show the protection being spent: 10 becomes 6, and then the full
        // 10 arrives.
        Assert.Equal((6, 10), (Hit(enemy, unit), Hit(enemy, unit)));
        _battle.EndTurn(Battle.You);
        unit.Entity.GetComponent<ShieldComponent>().Initialize(12);
        // The shield of 12 is hit before the reduction applies. The first hit takes 10 of it,
        // costs no health and leaves the protection standing. The second loses 2 to the shield,
        // and the other 8 less 40 percent is 4.8, which shows as 5. The third finds neither shield
        // nor protection.
        Assert.Equal((0, 5, 10), (Hit(enemy, unit), Hit(enemy, unit), Hit(enemy, unit)));
        _battle.EndTurn(Battle.Foe);
        // An excluded profile arrives in full and does not use the protection up, so the physical
        // hit after it is still cut to 6.
        Assert.Equal((10, 6), (Hit(enemy, unit, profile: DamageProfileType.Psychic), Hit(enemy, unit)));
    }

    /// <summary>
    /// The first two hits of one attack count in full. From the third on, each is worth half of the
    /// one before.
    /// </summary>
    [Fact]
    public void LaterHitsOfAnAttackCountLessAndLess()
    {
        _battle.Configuration.Abilities.Add(
            TriggeredAbilityType.RevoltinglyResilient, Numbers((AbilityConstantType.nrOfHits, "2"), (AbilityConstantType.dmgPctReduction, "50")));
        var unit = _battle.Add(Battle.Foe, 4, 4);
        var enemy = _battle.Add(Battle.You, 4, 5);
        _battle.Start();
        _battle.AddEffect(unit.Entity, EffectType.RevoltingResilient);
        // All four hits must belong to a single attack, because the effect counts within it. They
        // give 55 in place of 80.
        Assert.Equal(20 + 20 + 10 + 5, Hit(enemy, unit, damage: 20, hits: 4));
    }

    /// <summary>
    /// The reduction is 30 percent of the damage but at most 20. Of 100 damage, 30 would be taken
    /// off and is limited to 20, which leaves 80. Of 50 damage, 15 is below the limit, which leaves
    /// 35.
    /// </summary>
    [Fact]
    public void GuardiansTakeAPartButNotTooMuch()
    {
        var config = new AbilityConfiguration();
        config.Add(AbilityVariableType.dmgReductionPct, new List<int> { 30 });
        config.Add(AbilityVariableType.dmgReduction, new List<int> { 20 });
        _battle.Configuration.Abilities.Add(TriggeredAbilityType.GuardianOrganism, config);
        // The two hits cost 115 health together, so the guardian needs more than that for both to
        // be measured in full.
        var guardian = _battle.Add(Battle.Foe, 4, 4, unit => unit.Health = 1000);
        var enemy = _battle.Add(Battle.You, 4, 5);
        _battle.Start();
        _battle.AddEffect(guardian.Entity, EffectType.GuardianOrganism_DamageReduction, turns: 99);
        Assert.Equal((80, 35), (Hit(enemy, guardian, damage: 100), Hit(enemy, guardian, damage: 50)));
        // The effect was given for 99 turns, yet it is gone as soon as this turn ends.
        _battle.EndTurn(Battle.You);
        Assert.False(guardian.Has(EffectType.GuardianOrganism_DamageReduction));
    }

    /// <summary>
    /// The extra hit is tied to the ability the commander has used. It is granted once to each
    /// attacker against the same enemy, and the commander counts as one of them.
    /// </summary>
    [Fact]
    public void EachFriendEarnsTheCommandersHitsOnceAgainstAnEnemy()
    {
        var config = new AbilityConfiguration();
        config.Add(AbilityVariableType.nrOfHits, new List<int> { 1 });
        _battle.Configuration.Abilities.Add(TriggeredAbilityType.LegendaryCommander, config);
        _battle.Configuration.Abilities.Add(Ability, new AbilityConfiguration { AttackRangeType = AttackRangeType.Melee });
        var commander = _battle.Add(Battle.You, 4, 4, unit => unit.ActiveAbilities.Add(Ability));
        var friend = _battle.Add(Battle.You, 4, 6);
        var enemy = _battle.Add(Battle.Foe, 4, 5);
        _battle.Start();
        _battle.AddEffect(commander.Entity, EffectType.LegendaryCommander_ExtraHits, turns: 99);
        // The commander has the ability but has not used it yet, so the friend's attack is a
        // single hit of 10.
        Assert.Equal(10, Hit(friend, enemy, ability: Ability));

        // The use is written straight into the ability's counters and not played out, which spares
        // the enemy the damage of a real use.
        var used = commander.Entity.GetComponent<ActiveAbilityComponent>().Abilities.First(ability => ability.AbilityName == Ability);
        (used.TotalUsageCount, used.UnresetedLastTurnUsed) = (1, _battle.State.GetMatchTurn().GetAmountOfTurnsEnded(0));
        // Setting the counters runs no step of the battle, so the effects are refreshed to take
        // the new values into account.
        _battle.Run(DSL.RefreshEffects(), commander);
        // The friend's normal attack earns nothing and does not spend the bonus. The first attack
        // with the ability hits twice for 20, the second is back to 10, and the commander still
        // has an extra hit of its own.
        Assert.Equal((10, 20, 10, 20), (Hit(friend, enemy), Hit(friend, enemy, ability: Ability), Hit(friend, enemy, ability: Ability), Hit(commander, enemy, ability: Ability)));
    }

    /// <summary>
    /// An aiming unit cannot move. An ability event aimed at the unit itself leaves the aim alone,
    /// while one aimed at an enemy ends it and frees the unit to move.
    /// </summary>
    [Fact]
    public void AnAimIsLostByShootingOrBeingPushed()
    {
        var unit = _battle.Add(Battle.You, 4, 4);
        var enemy = _battle.Add(Battle.Foe, 4, 7);
        _battle.Start();
        _battle.AddEffect(unit.Entity, EffectType.PrecisionShot_Aim, turns: 9);
        Assert.False(unit.Entity.CanMove());
        Raise(EventTriggerType.UnitAbility, target: unit);
        Assert.True(unit.Has(EffectType.PrecisionShot_Aim));
        Raise(EventTriggerType.UnitAbility, target: enemy);
        Assert.Equal((false, true), (unit.Has(EffectType.PrecisionShot_Aim), unit.Entity.CanMove()));

        void Raise(EventTriggerType trigger, Piece target) => _battle.Run(DSL.EvaluateAbilities(trigger), unit, target);
    }

    /// <summary>
    /// The first move ends the effect long before its 9 turns are over. The empty list of active
    /// effects shows that it is removed and not merely switched off.
    /// </summary>
    [Fact]
    public void NobodyCanAimAtAUnitThatTeleportsInBeforeItHasMoved()
    {
        var unit = _battle.Add(Battle.You, 4, 4);
        _battle.Start();
        _battle.AddEffect(unit.Entity, EffectType.TeleportStrike_TeleportingIn, turns: 9);
        Assert.False(unit.Entity.IsTargetable());
        _battle.Move(unit, 4, 5);
        Assert.Equal((true, 0), (unit.Entity.IsTargetable(), unit.Entity.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.Count));
    }

    /// <summary>
    /// The unit moves 3 tiles, and the enemy stands 5 away. The extra step makes the tile next to
    /// that enemy reachable at distance 4, but opens no tile four columns off where nobody stands.
    /// </summary>
    [Fact]
    public void GlandsCarryAUnitFurtherOnlyTowardsANewEnemy()
    {
        _battle.Configuration.Abilities.Add(TriggeredAbilityType.AdrenalGlands, new(AbilityConstantType.extraMovement, 1));
        var unit = _battle.Add(Battle.You, 4, 0);
        _battle.Add(Battle.Foe, 4, 5);
        _battle.Start();
        Assert.False(CanGo(4, 4));
        _battle.AddEffect(unit.Entity, EffectType.AdrenalGlands_Effect);
        Assert.Equal((true, false), (CanGo(4, 4), CanGo(0, 2)));

        // Asks which tiles could be reached without moving the unit, so each question starts from
        // the same place.
        bool CanGo(int column, int row) => DSL.MovableTilesInRange(DSL.Caster, DSL.CasterTiles).Select(new(caster: unit.Entity)).Contains(_battle.Tile(column, row));
    }

    /// <summary>
    /// Only the event of an attack is raised, and no damage is dealt. The unit answers by stepping
    /// from distance 1 to distance 2. The step does not set the Moved flag, so it does not use up
    /// the unit's own move.
    /// </summary>
    [Fact]
    public void AFocusedUnitStepsAwayFromAnAttack()
    {
        var unit = _battle.Add(Battle.You, 4, 4);
        var enemy = _battle.Add(Battle.Foe, 4, 5);
        _battle.Start();
        _battle.AddEffect(unit.Entity, EffectType.BattleFocus, turns: 9);
        _battle.Run(DSL.EvaluateAbilities(EventTriggerType.UnitAbility), enemy, unit, ActiveAbilityType.Brem_NormalAttack);
        Assert.Equal((2, false), (
            _battle.Runner.InternalBattleQuery.GetDistance(unit.Entity.GetMainTile(_battle.State), enemy.Entity.GetMainTile(_battle.State)),
            unit.Entity.HasFlag(UnitFlag.Moved)));
    }

    [Fact]
    public void AFocusedUnitStepsIntoNoFire()
    {
        var unit = _battle.Add(Battle.You, 4, 4);
        var enemy = _battle.Add(Battle.Foe, 4, 5);
        _battle.Start();
        var query = _battle.Runner.InternalBattleQuery;
        var (start, danger) = (unit.Entity.GetMainTile(_battle.State), enemy.Entity.GetMainTile(_battle.State));
        // Fire is laid on the neighbouring tiles that are more than one step from the enemy, the
        // very ones a retreat would choose. The list is copied first, because the loop changes
        // tiles while it goes through them.
        foreach (var tile in query.GetAdjacentTiles(unit.Entity).ToList())
            if (query.GetDistance(tile, danger) > 1) _battle.AddEffect(tile, EffectType.Fire, turns: 9);
        _battle.AddEffect(unit.Entity, EffectType.BattleFocus, turns: 9);
        _battle.Run(DSL.EvaluateAbilities(EventTriggerType.UnitAbility), enemy, unit, ActiveAbilityType.Brem_NormalAttack);
        var end = unit.Entity.GetMainTile(_battle.State)!;
        // The unit must still have moved, but not into the flames. Fire that is not active at the
        // moment counts too.
        Assert.Equal((true, false), (end != start, end.HasEffect(_battle.State, EffectType.Fire, onlyActive: false)));
    }

    /// <summary>
    /// Damage of 100 meets 95 armour. Subtraction leaves 5, but the profile lets at least 20
    /// percent through, so 20 arrives. AllIsDust cuts that share to a fifth, 4, and the 5 from the
    /// subtraction counts. Ignoring 999 armour covers all 95, so the full 100 arrives.
    /// </summary>
    [Theory]
    [InlineData(null, false, 20)]
    [InlineData(EffectType.AllIsDust, false, 5)]
    [InlineData(EffectType.PowerTrip_IgnoreArmor, true, 100)]
    public void ArmourStopsMoreOrLess(EffectType? effect, bool onAttacker, int damage)
    {
        _battle.Configuration.Damage.ArmorPercentage = 100;
        _battle.Configuration.Damage.DamageProfiles.Add(DamageProfileType.Physical, new(DamageProfileType.Physical, 20, []));
        _battle.Configuration.Abilities.Add(TriggeredAbilityType.AllIsDust, new(AbilityConstantType.pierceRatio, 20));
        var config = new AbilityConfiguration();
        config.Add(AbilityVariableType.armorIgnored, new List<int> { 999 });
        _battle.Configuration.Abilities.Add(TriggeredAbilityType.PowerTrip, config);
        var attacker = _battle.Add(Battle.You, 4, 4);
        var target = _battle.Add(Battle.Foe, 4, 5, unit => (unit.Health, unit.FixedArmor) = (1000, 95));
        _battle.Start();
        if (effect is { } type) _battle.AddEffect((onAttacker ? attacker : target).Entity, type, turns: 9);
        Assert.Equal(damage, Hit(attacker, target, damage: 100));
    }

    /// <summary>
    /// The effect halves a repair of 20, so health rises from 50 to 60. Starting well below full
    /// health keeps the upper limit from hiding the reduction.
    /// </summary>
    [Fact]
    public void ACrackwispFieldSpoilsRepairs()
    {
        _battle.Configuration.Abilities.Add(TriggeredAbilityType.CrackwispField, new(AbilityConstantType.healthPct, 50));
        var unit = _battle.Add(Battle.You, 4, 4, configuration =>
        {
            configuration.RemainingHealth = 50;
            configuration.Traits.Add(UnitTrait.Mechanical);
        });
        _battle.Start();
        _battle.AddEffect(unit.Entity, EffectType.CrackwispField_RepairReduction, turns: 9);
        _battle.Run(DSL.Repair(DSL.Owner, DSL.Owner, DSL.Direct(20), ActiveAbilityType.None), unit);
        Assert.Equal(60, unit.Health);
    }
}
