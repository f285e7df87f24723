/*
 * Tests blows that land some time after they were announced, by marks on tiles or units, by a gaze
 * or by a direct trigger. A typical test sets the numbers with Configure, places units on the
 * small board, lays the marks, lets Fire set off the follow-up ability, and then compares health,
 * marks or places. Units begin with 100 health, so every expected value is 100 less the damage
 * worked out from the configured numbers. Configuration and marks have to be in place before the
 * strike, because the strike reads the one and usually uses up the other.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>Strikes that effects fire once their time has come.</summary>
public class DelayedStrikeTests : AbilityBench
{
    /// <summary>
    /// Two hits of exactly 7 make 14 damage, so a unit struck once in full is left with 86. Equal
    /// minimum and maximum take the chance out of the damage. The second set of numbers repeats the
    /// first, so a strike that reads either gives the same result.
    /// </summary>
    private const string Strong = "minDmg 7, maxDmg 7, nrOfHits 2, nrOfHits_2 2, minDmg_2 7, maxDmg_2 7";

    /// <summary>
    /// Runs the ability with the attacker as owner, caster and actor, then settles the battle so
    /// that the caller can check the outcome at once. ignoreUnitHavingAbility lets plain units fire
    /// abilities they were never given. Without a target, null is passed on and the ability has to
    /// find its victims by the marks.
    /// </summary>
    private void Fire(TriggeredAbilityType ability, Piece attacker, IEntity? target = null)
    {
        Battle.Run(
            DSL.TriggerAbility(DSL.Owner, ability, DSL.Owner, DSL.Owner, target == null ? null : DSL.Get(target), ignoreUnitHavingAbility: true), attacker);
        Settle();
    }

    /// <summary>An enemy and a friend stand on marked tiles, another enemy beside them. All are of one faction.</summary>
    /// <param name="expected">What remains of them.</param>
    [Theory]
    [InlineData(TriggeredAbilityType.PoundThemToDust_Attack, ActiveAbilityType.PoundThemToDust, EffectType.PoundThemToDust_PendingTarget, "86 86 100")]
    [InlineData(TriggeredAbilityType.NeedsMorePokka_Attack, ActiveAbilityType.NeedsMorePokka, EffectType.NeedsMorePokka_PendingTarget, "86 93 100")]
    [InlineData(TriggeredAbilityType.SolarAtomizer_PendingAttack, ActiveAbilityType.SolarAtomizer, EffectType.SolarAtomizer_PendingTarget, "86 100 100")]
    [InlineData(TriggeredAbilityType.TheLantern_Attack, ActiveAbilityType.TheLantern, EffectType.TheLantern_PendingTarget, "86 100 100")]
    [InlineData(
        TriggeredAbilityType.TheWailingDoomStrikes_DelayedAttack, ActiveAbilityType.TheWailingDoomStrikes, EffectType.TheWailingDoomStrikes_PendingTarget,
        "86 100 100")]
    [InlineData(
        TriggeredAbilityType.TheWailingDoomSweeps_DelayedAttack, ActiveAbilityType.TheWailingDoomSweeps, EffectType.TheWailingDoomSweeps_PendingTarget,
        "86 100 100")]
    public void MarkedTilesAreStruckAndLoseTheirMarks(TriggeredAbilityType strike, ActiveAbilityType ability, EffectType mark, string expected)
    {
        // The reduction explains the 93 among the expected values: half of two hits is one hit of
        // 7 for the friend. A friend at 100 was spared, and one at 86 took both hits.
        Configure(strike, Strong + ", hitsReductionPct 50");
        Configure(ability, Strong + ", hitsReductionPct 50");
        var attacker = Battle.Add(Battle.You, 4, 1, Of(UnitFaction.Grukks));
        Piece[] units = [.. new[] { (Battle.Foe, 4), (Battle.You, 5), (Battle.Foe, 6) }.Select(u => Battle.Add(u.Item1, 4, u.Item2, Of(UnitFaction.Grukks)))];
        Battle.Start();
        // The first two tiles lie under the first two units. The third is empty, to show that a
        // mark goes away even where nobody is hit. The unit in row 6 stands on no mark and has to
        // stay at 100.
        IEntity[] tiles = [Battle.Tile(4, 4), Battle.Tile(4, 5), Battle.Tile(0, 8)];
        foreach (var tile in tiles) AddEffect(mark, attacker, tile);
        // Asked before the strike, since the strike removes the marks on which the warning rests.
        // ToList matters here: a lazy query would run only at the assertion, after the marks are
        // gone.
        var warned = new[] { 0, 1 }.Where(i => AI.Threats.IsAnnounced(Battle.State, tiles[i], units[i].Entity)).ToList();
        Fire(strike, attacker);
        // The warning has to name exactly those who then lose health, so a friend who is spared
        // must not have been warned.
        Assert.Equal(warned, new[] { 0, 1 }.Where(i => units[i].Health < 100));
        Assert.Equal(expected, string.Join(' ', units.Select(unit => unit.Health)));
        // With onlyActive false, a mark that is merely inactive would still count as left behind.
        Assert.DoesNotContain(tiles, tile => tile.HasEffect(Battle.State, mark, onlyActive: false));
    }

    /// <summary>Otherwise they would warn of a blow that never comes, for the rest of the battle.</summary>
    [Theory]
    [InlineData(EffectType.PoundThemToDust_PendingTarget), InlineData(EffectType.NeedsMorePokka_PendingTarget), InlineData(EffectType.HereWeCome_PendingTarget)]
    [InlineData(EffectType.TheLantern_PendingTarget), InlineData(EffectType.TheWailingDoomSweeps_PendingTarget), InlineData(EffectType.SolarAtomizer_PendingTarget)]
    public void TheMarksOfTheDeadGoWithThem(EffectType mark)
    {
        Piece[] attackers = [Battle.Add(Battle.You, 4, 4), Battle.Add(Battle.You, 0, 0)];
        var enemy = Battle.Add(Battle.Foe, 4, 7);
        Battle.Start();
        // Row 5 is marked by the first attacker alone, row 6 by both. When the first dies, row 5
        // must be clean while row 6 keeps the mark of the survivor, hence "False True".
        foreach (var (attacker, row) in new[] { (0, 5), (0, 6), (1, 6) }) AddEffect(mark, attackers[attacker], Battle.Tile(4, row));
        Battle.Strike(enemy, attackers[0], 200);
        Assert.Equal("False True", string.Join(' ', new[] { 5, 6 }.Select(row => Battle.Tile(4, row).HasEffect(Battle.State, mark, onlyActive: false))));
    }

    /// <summary>What lasts for some turns counts those of both sides.</summary>
    [Theory]
    [InlineData(EffectType.Fire, 2, false), InlineData(EffectType.Fire, 3, true), InlineData(EffectType.Vines, 2, false), InlineData(EffectType.Vines, 3, true)]
    public void GroundThatWillBeHarmlessByThenIsNoDanger(EffectType ground, int turns, bool isHarmful)
    {
        foreach (var ability in new[] { TriggeredAbilityType.EnvFireTileDamage, TriggeredAbilityType.VinesTileDamage }) Configure(ability, "hpPct 10");
        var (hero, enemy) = (Battle.Add(Battle.You, 4, 4), Battle.Add(Battle.Foe, 4, 8));
        Battle.Start();
        // Two turns end before the health is checked. A duration of 2 is used up by then and does
        // no harm, while 3 still has one turn left and burns the hero.
        AddEffect(ground, enemy, Battle.Tile(4, 4), turns: turns);
        // A local function, so that the same question can be put to the changed state again after
        // a turn has ended.
        bool IsWarned() => AI.Threats.IsWarnedOf(Battle.State, Battle.Runner.InternalBattleQuery, Battle.Tile(4, 4), hero.Entity);
        var isWarned = IsWarned();
        Battle.EndTurn(Battle.You);
        // The forecast has to be right from the start and must not change when the first of the
        // two turns ends.
        Assert.Equal((isHarmful, isHarmful), (isWarned, IsWarned()));
        Battle.EndTurn(Battle.Foe);
        Assert.Equal(isHarmful, hero.Health < 100);
    }

    /// <summary>
    /// These marks outlast the strike, and each attacker strikes only on its own. Two strikes of 14
    /// bring the enemy to 72, which needs the mark to be there the second time. The friend on a
    /// marked tile is spared, and so is the enemy whose tile was marked by somebody else.
    /// </summary>
    [Fact]
    public void SomeTilesStayMarked()
    {
        Configure(TriggeredAbilityType.MacroPlasmaIncinerator_Attack, Strong);
        Configure(ActiveAbilityType.MacroPlasmaIncinerator, Strong);
        var (attacker, other) = (Battle.Add(Battle.You, 4, 1), Battle.Add(Battle.You, 0, 0));
        var (enemy, friend, far) = (Battle.Add(Battle.Foe, 4, 4), Battle.Add(Battle.You, 4, 5), Battle.Add(Battle.Foe, 4, 6));
        foreach (var row in new[] { 4, 5 }) AddEffect(EffectType.MacroPlasmaIncinerator_Tile, attacker, Battle.Tile(4, row));
        AddEffect(EffectType.MacroPlasmaIncinerator_Tile, other, Battle.Tile(4, 6));
        for (var i = 0; i < 2; i++) Fire(TriggeredAbilityType.MacroPlasmaIncinerator_Attack, attacker);
        Assert.Equal((72, 100, 100), (enemy.Health, friend.Health, far.Health));
    }

    /// <summary>
    /// Each tile moved takes 30 percent off the 10 damage, and each of the two traits adds 50
    /// percent of it. Two tiles leave 4, or 6 for a vehicle (15 less 60 percent). Four tiles would
    /// take off 120 percent, which must end at no damage and not at healing. Both traits together
    /// give 20, so the bonuses are added and not multiplied.
    /// </summary>
    [Theory]
    [InlineData(0, "", 100 - 10)]
    [InlineData(0, "Vehicle", 100 - 15)]
    [InlineData(0, "Vehicle BigTarget", 100 - 20)]
    [InlineData(2, "", 100 - 4)]
    [InlineData(2, "Vehicle", 100 - 6)]
    [InlineData(4, "", 100)]
    public void ARailRifleHitsWhoeverStandsStill(int moved, string traits, int health)
    {
        Configure(
            ActiveAbilityType.HeavyRailRifle,
            "minDmg 10, maxDmg 10, nrOfHits 1, dmgPctReduction 30, extraDmgPct 50, chance 0, cooldownIncrease 1, cooldownIncrease_2 1");
        var attacker = Battle.Add(Battle.You, 4, 0, With(ActiveAbilityType.HeavyRailRifle));
        var enemy = Battle.Add(Battle.Foe, 4, 4, unit =>
        {
            unit.Movement = 9;
            // RemoveEmptyEntries makes a row without traits yield nothing, where Enum.Parse would
            // throw on a blank name.
            foreach (var trait in traits.Split(' ', StringSplitOptions.RemoveEmptyEntries)) unit.Traits.Add(Enum.Parse<UnitTrait>(trait));
        });
        Battle.Add(Battle.Foe, 0, 8);
        // Hands the turn to the enemy, so that its move comes after the mark and within its own
        // turn.
        Battle.EndTurn(Battle.You);
        AddEffect(EffectType.HeavyRailRifle_PendingTarget, attacker, enemy);
        if (moved > 0) Battle.Move(enemy, 4, 4 + moved);
        // The forecast is asked after the move and before the shot, and must equal the damage then
        // dealt. No forecast at all counts as 0, which suits the target that moved four tiles.
        Assert.Equal(100 - health, new BattleForecast(Battle.Runner).PredictShots(enemy.Entity)?.Most ?? 0);
        Battle.EndTurn(Battle.Foe);
        Fire(TriggeredAbilityType.HeavyRailRifle_Attack, attacker);
        // The mark is spent even when the shot does no damage.
        Assert.Equal((health, false), (enemy.Health, enemy.Has(EffectType.HeavyRailRifle_PendingTarget)));
    }

    /// <summary>
    /// The secondary ability gets 2 more turns in both cases. The primary gets its 3 only if the
    /// chance comes up, so 0 and 100 percent make the outcome certain.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(100, 3)]
    public void AMarkedMachineNeedsMoreTime(int chance, int primary)
    {
        ActiveAbilityType[] abilities = [ActiveAbilityType.GauntletsOfSarmane, ActiveAbilityType.MightOfHeroes];
        Configure(ActiveAbilityType.HeavyRailRifle, $"minDmg 10, maxDmg 10, nrOfHits 1, dmgPctReduction 0, extraDmgPct 0, chance {chance}, cooldownIncrease 2, cooldownIncrease_2 3");
        // The machine has to be defined under this name before the message below can bring it into
        // the battle.
        Battle.Define("Machine", With(abilities));
        var attacker = Battle.Add(Battle.You, 4, 0);
        Battle.Add(Battle.Foe, 4, 4);
        Battle.Start();
        Battle.Apply(new AddMachineMessage("Machine", Battle.Foe));
        var machine = Battle.State.Get(Battle.Player(Battle.Foe).GetComponent<PlayerComponent>().MachineId)!;
        // Taken before the shot, so that the test compares increases and does not depend on the
        // cooldowns the machine starts with.
        var before = Cooldowns();
        AddEffect(EffectType.HeavyRailRifle_PendingTarget, attacker, machine);
        Fire(TriggeredAbilityType.HeavyRailRifle_Attack, attacker);
        Assert.Equal([primary, 2], Cooldowns().Zip(before, (now, then) => now - then));
        Assert.False(machine.HasEffect(Battle.State, EffectType.HeavyRailRifle_PendingTarget, onlyActive: false));
        var marked = Cooldowns();
        Battle.EndRound();
        // The longer cooldowns run down as usual, by one a round and not below 0.
        Assert.Equal(marked.Select(turns => Math.Max(0, turns - 1)), Cooldowns());

        // Gives the primary cooldown first and the secondary second, the order the expected values
        // rely on. An ability without a remaining cooldown counts as 0.
        int[] Cooldowns() =>
        [
            .. new[] { machine.GetMachinePrimaryAbilityType(), machine.GetMachineSecondaryAbilityType() }
                .Select(type => machine.GetComponent<ActiveAbilityComponent>().GetOrNull(type)!.RemainingCooldownTurns ?? 0),
        ];
    }

    /// <summary>Some strikes come even from the dead.</summary>
    [Theory]
    [InlineData(TriggeredAbilityType.SeekerMissileFrequencyLock_Attack, ActiveAbilityType.SeekerMissileFrequencyLock, false)]
    [InlineData(TriggeredAbilityType.TargetingProtocols_Attack, ActiveAbilityType.TargetingProtocols, true)]
    public void ATargetIsStruck(TriggeredAbilityType strike, ActiveAbilityType ability, bool alsoByTheDead)
    {
        Configure(strike, Strong);
        Configure(ability, Strong);
        var (attacker, enemy) = (Battle.Add(Battle.You, 4, 0), Battle.Add(Battle.Foe, 4, 4));
        Battle.Add(Battle.You, 0, 0);
        Fire(strike, attacker, enemy.Entity);
        Assert.Equal(86, enemy.Health);
        Battle.Strike(enemy, attacker, 100);
        // The attacker is dead by now. The strike goes straight to the processor, with caster and
        // actor named outright, and takes the enemy from 86 to 72 only if the ability works
        // without a living attacker.
        Battle.Runner.OperationProcessor.TriggerAbility(
            attacker.Entity, strike, new AbilityEntities(caster: attacker.Entity, actor: attacker.Entity, target: enemy.Entity), default, ignoreUnitHavingAbility: true);
        Assert.Equal(alsoByTheDead ? 72 : 86, enemy.Health);
    }

    /// <summary>The gaze grows as long as it stays on one hero. Others than the gifted are safe while they do not fight back.</summary>
    [Theory]
    [InlineData(UnitTrait.Thessik, false, "93 72 37")]
    [InlineData(UnitTrait.Ranged, false, "100 100 100")]
    [InlineData(UnitTrait.Ranged, true, "93 93 93")]
    public void AGazeGrowsFromTurnToTurn(UnitTrait trait, bool fightsBack, string healths)
    {
        // With one hit and two more each time, the gaze deals 1, 3 and 5 hits of 7. That is 7, 21
        // and 35 damage, leaving 93, 72 and 37.
        foreach (var type in new[] { TriggeredAbilityType.GazeOfOstrevan, TriggeredAbilityType.GazeOfOstrevan_Attack })
            Configure(type, "minDmg 7, maxDmg 7, nrOfHits 1, extraHit 2");
        // This unit really has the ability, and nothing is fired by hand: ending turns is what
        // sets the gaze off.
        var unit = Battle.Add(Battle.You, 4, 1, With(TriggeredAbilityType.GazeOfOstrevan));
        var hero = Battle.Add(Battle.Foe, 4, 8, With(trait));
        Battle.EndTurn(Battle.You);
        // The hero fights back once, before the loop. That earns it a single hit in the first
        // round, and its health then stays at 93.
        if (fightsBack) Battle.Strike(hero, unit, 1);
        List<int> found = [];
        for (var i = 0; i < 3; i++)
        {
            Battle.EndTurn(Battle.Foe);
            found.Add(hero.Health);
            Battle.EndTurn(Battle.You);
        }
        Assert.Equal(healths, string.Join(' ', found));
    }

    /// <summary>
    /// Of the enemies, one is next to the attacker, one is within range 2 but on a first aid tile,
    /// and one is three tiles off. Only the first is hurt, and it is also pushed one tile away,
    /// from row 5 to row 6. A friend close by is unharmed.
    /// </summary>
    [Fact]
    public void FirstAidIsSafeFromWrath()
    {
        const string numbers = "minDmg 7, maxDmg 7, nrOfHits 1, range 2";
        Configure(TriggeredAbilityType.TheWrathOfUlveshUnleashed_Attack, numbers);
        Configure(ActiveAbilityType.TheWrathOfUlveshUnleashed, numbers);
        var attacker = Battle.Add(Battle.You, 4, 4);
        Piece near = Battle.Add(Battle.Foe, 4, 5), safe = Battle.Add(Battle.Foe, 4, 2), far = Battle.Add(Battle.Foe, 4, 7), friend = Battle.Add(Battle.You, 5, 4);
        Battle.Start();
        AddEffect(EffectType.FirstAidHeal, attacker, Battle.Tile(4, 2));
        // Nine turns are far more than the test takes, so the fire can only be gone because the
        // strike put it out.
        Battle.AddEffect(Battle.Tile(3, 4), EffectType.Fire, turns: 9);
        Fire(TriggeredAbilityType.TheWrathOfUlveshUnleashed_Attack, attacker);
        Assert.Equal((93, 100, 100, 100), (near.Health, safe.Health, far.Health, friend.Health));
        Assert.Equal(Battle.Tile(4, 6).TileToPosition().ToString(), near.Place);
        Assert.False(Battle.Tile(3, 4).HasEffect(Battle.State, EffectType.Fire, onlyActive: false));
    }

    /// <summary>
    /// A dead target does not prevent the switch, but a dead caster does, and then stays where it
    /// fell.
    /// </summary>
    [Theory]
    [InlineData(false, false, true)]
    [InlineData(true, false, true)]
    [InlineData(false, true, false)]
    public void AFacadeLetsTwoChangePlaces(bool isTargetDead, bool isCasterDead, bool isSwitched)
    {
        var (unit, target) = (Battle.Add(Battle.You, 4, 4), Battle.Add(Battle.You, 4, 7));
        Battle.Add(Battle.You, 0, 0);
        var enemy = Battle.Add(Battle.Foe, 8, 8);
        if (isTargetDead) Battle.Strike(enemy, target, 100);
        if (isCasterDead) Battle.Strike(enemy, unit, 100);
        Fire(TriggeredAbilityType.SorcerousFacade_Switch, unit, target.Entity);
        Assert.Equal(Battle.Tile(4, isSwitched ? 7 : 4).TileToPosition().ToString(), unit.Place);
    }

    /// <summary>Every rocket that a unit need not take falls beside it, where nobody is.</summary>
    [Theory]
    [InlineData(9, 2 * 7, false)]
    [InlineData(1, 7, false)]
    [InlineData(9, 2 * 10, true)]
    public void RocketsPinDownWhomTheyHit(int limit, int damage, bool isSpotted)
    {
        // Two rockets fly, and the limit caps how many of them one unit can take. A limit of 9
        // lets both hit for 14, a limit of 1 lets one hit for 7. On a spotted target each rocket
        // does 3 more, so two make 20.
        var numbers = $"minDmg 7, maxDmg 7, extraDmg 3 3, nrOfHits 1, nrOfProjectiles 2, nrOfProjectiles_2 0, nrOfProjectiles_3 {limit}, damageProfile Physical, range 1";
        Configure(ActiveAbilityType.BrunhalRocketLauncher, numbers);
        var (attacker, enemy) = (Battle.Add(Battle.You, 4, 0), Battle.Add(Battle.Foe, 4, 4));
        Battle.Start();
        if (isSpotted) AddEffect(EffectType.BrunhalRocketLauncher_SpottedTarget, attacker, enemy);
        // Aimed at the tile and not at the unit standing on it.
        Fire(TriggeredAbilityType.BrunhalRocketLauncher_Attack, attacker, Battle.Tile(4, 4));
        Assert.Equal((100 - damage, true), (enemy.Health, enemy.Has(EffectType.Pinned)));
    }

    [Fact]
    public void AValkyrieStrikesThoseBesideItsTargetToo()
    {
        Configure(ActiveAbilityType.ValkyrieStrike, "minDmg 7, maxDmg 7, nrOfHits 1, damageProfile Physical");
        var attacker = Battle.Add(Battle.You, 4, 0);
        // The target comes first, followed by six others around it.
        Piece[] enemies = [.. new[] { (4, 4), (4, 3), (4, 5), (3, 4), (3, 5), (5, 4), (5, 5) }.Select(tile => Battle.Add(Battle.Foe, tile.Item1, tile.Item2))];
        Fire(TriggeredAbilityType.ValkyrieStrike_Attack, attacker, enemies[0].Entity);
        // Exactly two of the six must have taken one hit. Which two is left open, so the test
        // counts them and names none.
        Assert.Equal((93, 2), (enemies[0].Health, enemies.Skip(1).Count(enemy => enemy.Health == 93)));
    }
}
