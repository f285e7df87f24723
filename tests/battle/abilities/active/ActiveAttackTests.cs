/*
 * Sets up small battles, lets one unit use an ability and compares the health its enemies lose,
 * for strikes that land at once and for those announced a turn ahead. The theories feed private
 * helpers that configure the ability, place the pieces, start the battle, choose a fitting target
 * and return the loss. Each helper call needs a battle of its own, so a test that compares two
 * runs creates a second instance of the class for one of them. The facts build their boards
 * themselves, for healing, costs, pushes, critical hits and marks.
 */
namespace KalnBattle.Tests;

/// <summary>Whom active abilities hit, and how hard.</summary>
public class ActiveAttackTests : AbilityBench
{
    /// <summary>
    /// Where two numbers stand together, the first is for level 1 and the second for level 2; a
    /// single one serves both. Equal bounds take the chance out of the damage. SlayMaimSear uses
    /// all three strikes: 2 times 4, 10 and 1 make 19 at level 1, and 2 times 6, 20 and 2 make 34
    /// at level 2.
    /// </summary>
    private const string Numbers4 = "minDmg 4 6, maxDmg 4 6, minDmg_2 10 20, maxDmg_2 10 20, minDmg_3 1 2, maxDmg_3 1 2, damageProfile Physical, " +
        "nrOfHits 2, nrOfHits_2 1, nrOfHits_3 1, range 3, range_2 1";

    /// <summary>
    /// The test framework creates an instance for each case, so this runs before every one of them.
    /// All damage profiles get the same values, and burning tiles are set to take 0 percent, so
    /// that fire left by an ability does not blur the losses counted.
    /// </summary>
    public ActiveAttackTests()
    {
        foreach (var type in Enum.GetValues<DamageProfileType>()) Battle.Configuration.Damage.DamageProfiles.Add(type, new(type, 0, null));
        Configure(TriggeredAbilityType.EnvFireTileDamage, "hpPct 0");
        Configure(TriggeredAbilityType.Daemon, "blockChance 0, blockDmgPct 0");
    }

    /// <summary>
    /// One strike is 4 at level 1 and 6 at level 2, a second one 10 and 20, a third 1 and 2; the first comes twice, the others once.
    /// </summary>
    /// <param name="numbers">What the ability needs besides.</param>
    /// <param name="first">What is lost at level 1: by the target, a friend next to both, one behind the target, one on the caster's other side.</param>
    /// <param name="second">The same at level 2.</param>
    [Theory]
    [InlineData(ActiveAbilityType.BladeOfOstrevan, "extraDmg 3 3", "8 8 8 0", "12 12 12 0")]
    [InlineData(ActiveAbilityType.BloodyFury, "extraHit 1, maxNrOfHits 5", "8 0 0 0", "12 0 0 0")]
    [InlineData(ActiveAbilityType.BrimflareMissileRack, "", "8 0 0 0", "12 0 0 0")]
    [InlineData(ActiveAbilityType.CordClaw, "", "8 0 0 0", "12 0 0 0")]
    [InlineData(ActiveAbilityType.CrushingClaws, "", "8 10 0 0", "12 20 0 0")]
    [InlineData(ActiveAbilityType.DarkTalonStrike, "", "8 0 10 0", "12 0 20 0")]
    [InlineData(ActiveAbilityType.DevoutPush, "", "10 0 0 0", "10 0 0 0")]
    [InlineData(ActiveAbilityType.GavrusksPlagueWind, "", "8 20 20 0", "12 40 40 0")]
    [InlineData(ActiveAbilityType.HellfireShells, "extraHit 1", "8 0 0 0", "12 0 0 0")]
    [InlineData(ActiveAbilityType.HeraldOfTheApocalypse, "armorReduction 1 1", "8 0 0 0", "12 0 0 0")]
    [InlineData(ActiveAbilityType.HeroicFusillade, "extraCritDmg 5 5", "8 8 8 0", "12 12 12 0")]
    [InlineData(ActiveAbilityType.HolyDuel, "extraDmg 5 8", "15 0 0 0", "18 0 0 0")]
    [InlineData(ActiveAbilityType.IncendiaryShells, "", "8 0 0 0", "12 0 0 0")]
    [InlineData(ActiveAbilityType.Klunkbomb, "", "8 4 4 0", "12 6 6 0")]
    [InlineData(ActiveAbilityType.LivingBatteringRam, "stunChance 0", "18 0 0 0", "32 0 0 0")]
    [InlineData(ActiveAbilityType.MartialInspiration, "extraDmgPct 50", "8 0 0 0", "12 0 0 0")]
    [InlineData(ActiveAbilityType.MultiThreatEliminator, "extraHit 1", "24 0 0 0", "36 0 0 0")]
    [InlineData(ActiveAbilityType.PellenorSplendora, "nrOfRounds 1", "8 8 0 0", "12 12 0 0")]
    [InlineData(ActiveAbilityType.PlagueWind, "", "8 20 20 0", "12 40 40 0")]
    [InlineData(ActiveAbilityType.PlasmaCannon, "", "8 0 8 0", "12 0 12 0")]
    [InlineData(ActiveAbilityType.PlasmaGrenade, "", "8 4 4 0", "12 6 6 0")]
    [InlineData(ActiveAbilityType.PokkaPokkaPokka, "extraHits 1, maxNrOfHits 5, healthPct 10", "8 0 0 0", "12 0 0 0")]
    [InlineData(ActiveAbilityType.PsychicMaelstrom, "chance 0, chance_2 0, chance_3 0, chance_4 0", "8 0 0 0", "12 0 0 0")]
    [InlineData(ActiveAbilityType.PsychicMaelstrom, "chance 100, chance_2 100, chance_3 100, chance_4 100", "40 0 0 0", "60 0 0 0")]
    [InlineData(ActiveAbilityType.QuiravelMissile, "", "8 4 4 0", "12 6 6 0")]
    [InlineData(ActiveAbilityType.ReapingScythe, "", "8 8 8 0", "12 12 12 0")]
    [InlineData(ActiveAbilityType.ReapingTalons, "", "8 4 0 0", "12 6 0 0")]
    [InlineData(ActiveAbilityType.Rensketh, "extraHit 1", "12 30 30 0", "18 60 60 0")]
    [InlineData(ActiveAbilityType.ScytheOfDust, "", "8 8 0 8", "12 12 0 12")]
    [InlineData(ActiveAbilityType.SkarvelVrazz, "hpPct 10", "8 8 0 0", "12 12 0 0")]
    [InlineData(ActiveAbilityType.SkyStrike, "extraDmg 3 5", "13 0 0 0", "15 0 0 0")]
    [InlineData(ActiveAbilityType.SlayMaimSear, "", "19 0 0 0", "34 0 0 0")]
    [InlineData(ActiveAbilityType.SpiritLeech, "extraDmg 3 3, hpToHealPct 50 50", "8 0 0 0", "12 0 0 0")]
    [InlineData(ActiveAbilityType.StaffOfStars, "", "8 20 20 0", "12 40 40 0")]
    [InlineData(ActiveAbilityType.Stormcaller, "", "8 8 8 0", "12 12 12 0")]
    [InlineData(ActiveAbilityType.StormOfFlensingBlades, "", "20 0 0 0", "20 0 0 0")]
    [InlineData(ActiveAbilityType.StormOfWrath, "maxAdjacentTargets 2 2", "4 4 4 0", "6 6 6 0")]
    [InlineData(ActiveAbilityType.Supercharge, "extraPierceRatio 0 0", "8 0 10 0", "12 0 20 0")]
    [InlineData(ActiveAbilityType.TacticalPrecision, "extraCritDmg 5 5", "10 10 0 10", "20 20 0 20")]
    [InlineData(ActiveAbilityType.TwinSeekerMissileSystem, "", "0 0 0 0", "0 0 0 0")]
    [InlineData(ActiveAbilityType.UnparalleledFerocity, "", "8 8 0 8", "12 12 0 12")]
    [InlineData(ActiveAbilityType.WelmarisCherub, "", "8 0 0 0", "12 0 0 0")]
    public void Attacks(ActiveAbilityType ability, string numbers, string first, string second)
    {
        // The second instance brings its own battle; on a shared one the enemies would already be
        // hurt, and two sets of pieces would claim the same tiles.
        Assert.Equal(first, new ActiveAttackTests().Attack(ability, numbers, level: 1));
        Assert.Equal(second, Attack(ability, numbers, level: 2));
    }

    /// <summary>
    /// Returns the losses as text in the order in which the enemies are placed: the target, the one
    /// beside it, the one behind it, the one on the caster's other side. Changing that order
    /// changes the meaning of every expected text.
    /// </summary>
    private string Attack(ActiveAbilityType ability, string numbers, int level)
    {
        Configure(ability, $"{Numbers4}, {numbers}");
        var unit = Battle.Add(Battle.You, 4, 4, unit => (unit.ActiveAbilities, unit.ActiveAbilityLevel) = ([ability], new(level)));
        Piece[] enemies = [Battle.Add(Battle.Foe, 4, 5), Battle.Add(Battle.Foe, 5, 5), Battle.Add(Battle.Foe, 4, 6), Battle.Add(Battle.Foe, 4, 3)];
        Battle.Start();
        // A function rather than a value, because the stat is read twice, before and after the
        // use. Abilities with extraCritDmg would show here if their bonus outlasted the strike.
        int CritDamage() => unit.Entity.GetStat(StatType.CriticalDamage, StatPart.Current);
        var usual = CritDamage();
        Battle.Use(unit, ability, GetTarget(ability, unit, enemies[0]));
        // What makes one strike stronger does not stay.
        Assert.Equal(usual, CritDamage());
        // Counts from the 100 health each enemy starts with; nothing else in this setup may hurt
        // them before the use.
        return string.Join(' ', enemies.Select(enemy => 100 - enemy.Health));
    }

    /// <param name="circumstance">A trait of the target, an effect on it, or what the caster did before.</param>
    /// <param name="usual">What the target loses otherwise.</param>
    [Theory]
    [InlineData(ActiveAbilityType.BladeOfOstrevan, "extraDmg 3", "@Fire", 8, 14)]
    [InlineData(ActiveAbilityType.BloodyFury, "extraHit 1, maxNrOfHits 4", "attacked 1", 8, 12)]
    [InlineData(ActiveAbilityType.BloodyFury, "extraHit 1, maxNrOfHits 4", "attacked 3", 8, 16)]
    [InlineData(ActiveAbilityType.BrazierOfHolyFire, "extraDmg 0", "Daemon", 8, 4)]
    [InlineData(ActiveAbilityType.GavrusksPlagueWind, "", "Summon", 8, 16)]
    [InlineData(ActiveAbilityType.HellfireShells, "extraHit 1", "BigTarget", 8, 12)]
    [InlineData(ActiveAbilityType.ReapingTalons, "", "Summon", 8, 16)]
    [InlineData(ActiveAbilityType.Rensketh, "extraHit 1", "moved", 12, 8)]
    [InlineData(ActiveAbilityType.SpiritLeech, "extraDmg 3, hpToHealPct 50", "+Pinned", 8, 14)]
    [InlineData(ActiveAbilityType.TacticalPrecision, "extraCritDmg 5", "charge", 10, 24)]
    [InlineData(ActiveAbilityType.TwinSeekerMissileSystem, "", "+Lumivex", 0, 8)]
    [InlineData(ActiveAbilityType.UnparalleledFerocity, "", "Summon", 8, 14)]
    public void SomeHitHarderInSomeCases(ActiveAbilityType ability, string numbers, string circumstance, int usual, int then)
    {
        // An empty circumstance matches none of the branches in AttackWhen and so gives the plain
        // loss. The other value may also be lower: Rensketh makes three hits of 4 from a standing
        // caster, but only two once it has moved.
        Assert.Equal(usual, new ActiveAttackTests().AttackWhen(ability, numbers, ""));
        Assert.Equal(then, AttackWhen(ability, numbers, circumstance));
    }

    /// <summary>
    /// The form of the circumstance chooses what is prepared: a leading @ puts an effect on the
    /// target's tile, a leading + puts one on the target, "attacked" with a digit stands for
    /// earlier attacks, "moved" and "charge" for a walk, and a trait's name gives the target that
    /// trait. A new kind of circumstance must not fit two of these forms.
    /// </summary>
    private int AttackWhen(ActiveAbilityType ability, string numbers, string circumstance)
    {
        Configure(ability, $"{Numbers4}, {numbers}");
        Configure(TriggeredAbilityType.EnvFireTileDamage, "hpPct 0");
        Configure(TriggeredAbilityType.Daemon, "blockChance 0, blockDmgPct 0");
        // Both words do the same: the caster starts on 4/2 and walks to 4/4, so it strikes from
        // the same tile as in the usual case.
        var moves = circumstance is "moved" or "charge";
        var unit = Battle.Add(Battle.You, 4, moves ? 2 : 4, unit => (unit.ActiveAbilities, unit.CritDamage) = ([ability], 3));
        var enemy = Battle.Add(Battle.Foe, 4, 5, unit =>
        {
            // Text that names no trait, the empty one included, fails to parse and leaves the
            // target as it is.
            if (Enum.TryParse<UnitTrait>(circumstance, out var trait)) unit.Traits.Add(trait);
        });
        Battle.Start();
        if (moves) Battle.Move(unit, 4, 4);
        // Only the last character is read, so the count must be a single digit. For BloodyFury one
        // earlier attack turns two hits into three, 12 damage; three would make five, but
        // maxNrOfHits stops at four, 16 damage.
        if (circumstance.StartsWith("attacked", StringComparison.Ordinal))
            for (int i = 0; i < circumstance[^1] - '0'; i++) Hit(enemy, unit);
        if (circumstance.StartsWith('+')) AddEffect(Enum.Parse<EffectType>(circumstance[1..]), unit, enemy, turns: 4);
        if (circumstance.StartsWith('@')) AddEffect(Enum.Parse<EffectType>(circumstance[1..]), unit, Battle.Tile(4, 5), turns: 4);
        // Taken after all preparations, so that earlier attacks and effects do not count as damage
        // of the ability.
        int health = enemy.Health;
        Battle.Use(unit, ability, GetTarget(ability, unit, enemy));
        return health - enemy.Health;
    }

    /// <param name="damage">What an enemy next to the caster loses when the caster's next turn begins.</param>
    [Theory]
    [InlineData(ActiveAbilityType.AnnihilatorBeam, "nrOfTargets 1", 8, 8)]
    [InlineData(ActiveAbilityType.BrunhalRocketLauncher, "nrOfProjectiles 1, nrOfProjectiles_2 0, nrOfProjectiles_3 1, extraDmg 0 0", 8, 0)]
    [InlineData(ActiveAbilityType.HeavyRailRifle, "chance 0 0, cooldownIncrease 0, cooldownIncrease_2 0, extraDmgPct 0, dmgPctReduction 0", 8, 0)]
    [InlineData(ActiveAbilityType.OverwhelmingWrath, "dmgReductionPct 0 0", 8, 0)]
    [InlineData(ActiveAbilityType.PoundThemToDust, "", 8, 0)]
    [InlineData(ActiveAbilityType.SeekerMissileFrequencyLock, "", 8, 0)]
    [InlineData(ActiveAbilityType.TargetingProtocols, "nrOfTargets 1", 8, 8)]
    [InlineData(ActiveAbilityType.TheWrathOfUlveshUnleashed, "", 8, 0)]
    [InlineData(ActiveAbilityType.ValkyrieStrike, "", 8, 8)]
    public void StrikesFollowInTheNextTurn(ActiveAbilityType ability, string numbers, int damage, int damageOfTheDead)
    {
        // The living and the dead caster need separate battles. Where the second number is 8 the
        // blow falls even without its caster; where it is 0 it dies with it.
        Assert.Equal(damage, new ActiveAttackTests().Announce(ability, numbers, isCasterDead: false));
        Assert.Equal(damageOfTheDead, Announce(ability, numbers, isCasterDead: true));
    }

    /// <summary>Once the blow is announced, enemies fill the board.</summary>
    [Theory]
    [InlineData(ActiveAbilityType.AnnihilatorBeam, "nrOfTargets 1")]
    [InlineData(ActiveAbilityType.OverwhelmingWrath, "dmgReductionPct 0 0")]
    [InlineData(ActiveAbilityType.TheWrathOfUlveshUnleashed, "")]
    [InlineData(ActiveAbilityType.ZavrithsFirestorm, "range_2 0, extraHits 0")]
    [InlineData(ActiveAbilityType.BrunhalRocketLauncher, "nrOfProjectiles 2, nrOfProjectiles_2 6, nrOfProjectiles_3 2, extraDmg 0 0")]
    [InlineData(ActiveAbilityType.PoundThemToDust, "")]
    [InlineData(ActiveAbilityType.TargetingProtocols, "nrOfTargets 1")]
    [InlineData(ActiveAbilityType.ValkyrieStrike, "")]
    public void AnnouncedBlowsHitOnlyMarkedTilesAndLeaveNoMarks(ActiveAbilityType ability, string numbers)
    {
        Configure(ability, $"{Numbers4}, {numbers}");
        Piece unit = Battle.Add(Battle.You, 4, 4, With(ability)), aimedAt = Battle.Add(Battle.Foe, 4, 5);
        // A kind of unit for the enemies that join once the battle has started.
        Battle.Define("Late");
        Battle.Add(Battle.You, 0, 0);
        Battle.Start();
        // The blow has to be announced before the others arrive; they then stand on tiles that
        // were marked without regard to them.
        Battle.Use(unit, ability, GetTarget(ability, unit, aimedAt));
        List<Piece> enemies = [aimedAt];
        // Columns and rows 1 to 7 without the caster's and the target's tiles give 47 more
        // enemies, 48 with the target.
        for (int column = 1; column < 8; column++)
            for (int row = 1; row < 8; row++)
                if (column != 4 || row is not (4 or 5)) enemies.Add(Battle.Add("Late", Battle.Foe, column, row));
        // Who is warned must be noted before the round ends, since the marks are gone afterwards.
        var (warned, health) = (enemies.FindAll(IsWarned), aimedAt.Health);
        Battle.EndRound();
        Assert.True(aimedAt.Health < health);
        // The check goes one way: an enemy without warning must be unhurt, while a warned one may
        // be missed. Only the target is required to lose health.
        Assert.All(enemies.Except(warned), enemy => Assert.Equal(100, enemy.Health));
        Assert.DoesNotContain(enemies, IsWarned);

        // Asks the AI's view of the board anew at each call, so the same function serves before
        // and after the blow. The enemy must still stand on a tile.
        bool IsWarned(Piece enemy) => AI.Threats.IsWarnedOf(Battle.State, Battle.Runner.InternalBattleQuery, enemy.Entity.GetMainTile(Battle.State)!, enemy.Entity);
    }

    [Fact]
    public void TheMarksOfRocketsGoWithTheirLauncher()
    {
        const ActiveAbilityType rockets = ActiveAbilityType.BrunhalRocketLauncher;
        Configure(rockets, Numbers4);
        Piece first = Battle.Add(Battle.You, 1, 1, With(rockets)), second = Battle.Add(Battle.You, 2, 1, With(rockets)), enemy = Battle.Add(Battle.Foe, 4, 5);
        Battle.Add(Battle.You, 0, 0);
        Battle.Start();
        // The two aims lie two tiles apart so that the marked areas touch: row 5 is next to both
        // 4/4 and 4/6.
        Battle.Use(first, rockets, Battle.Tile(4, 4));
        Battle.Use(second, rockets, Battle.Tile(4, 6));
        Battle.Apply(new KillUnitMessage(first.Id, 100));
        // The second argument of Range is a count, so rows 2 to 8 are looked at. What remains is
        // the second launcher's aim and one row on either side; row 5 must survive although it
        // also borders on the dead launcher's aim.
        Assert.Equal([5, 6, 7], Enumerable.Range(2, 7).Where(row => AI.Threats.IsAnnounced(Battle.State, Battle.Tile(4, row), enemy.Entity)));
        Assert.Empty(Battle.Tile(4, 4).GetOwnedEffects(Battle.State, EffectType.BrunhalRocketLauncher_SpottedTarget));
    }

    /// <summary>
    /// Returns only what is lost after the announcement, since the health is read once the ability
    /// has been used. The caster, if it is to die, is killed between the announcement and the end
    /// of the round that brings the blow.
    /// </summary>
    private int Announce(ActiveAbilityType ability, string numbers, bool isCasterDead)
    {
        Configure(ability, $"{Numbers4}, {numbers}");
        Piece unit = Battle.Add(Battle.You, 4, 4, With(ability)), enemy = Battle.Add(Battle.Foe, 4, 5);
        // Keeps a living unit on the caster's side when the caster is killed.
        Battle.Add(Battle.You, 0, 0);
        Battle.Start();
        Battle.Use(unit, ability, GetTarget(ability, unit, enemy));
        int health = enemy.Health;
        if (isCasterDead) Battle.Apply(new KillUnitMessage(unit.Id, 100));
        Battle.EndRound();
        return health - enemy.Health;
    }

    /// <param name="turns">That the caster has had, with this one.</param>
    [Theory]
    [InlineData(1, 0, 1, 3)]
    [InlineData(3, 2, 1, 1)]
    [InlineData(9, 4, 0, 0)]
    public void ShellsGetSurerFromTurnToTurn(int turns, int sure, int maybe, int astray)
    {
        const ActiveAbilityType barrage = ActiveAbilityType.BasiliskBarrage;
        Configure(barrage, $"{Numbers4}, nrOfProjectiles 4, nrOfProjectiles_2 1");
        Piece unit = Battle.Add(Battle.You, 0, 0, With(barrage)), enemy = Battle.Add(Battle.Foe, 4, 5);
        Battle.Start();
        // Starts at 1 because the current turn counts too: for turns 1 no round is ended, for
        // turns 3 two are.
        for (int i = 1; i < turns; i++) Battle.EndRound();
        var ability = (BasiliskBarrageAbility)Battle.Runner.AbilitiesDatabase.GetActive(barrage);
        // No target is given, so the three numbers have to follow from the caster alone.
        var entities = new AbilityEntities(caster: unit.Entity);
        // One more shell becomes sure with each turn after the first: none in turn 1, two in turn
        // 3. In turn 9 it stays at the four there are, and none is left to chance or lost.
        Assert.Equal(
            (sure, maybe, astray),
            (ability.GetNumShellsGuaranteed().Calculate(entities), ability.GetNumShellsMaybe().Calculate(entities), ability.GetNumShellsMiss().Calculate(entities)));
        Battle.Use(unit, barrage, Battle.Tile(4, 5));
        // A shell that hits deals 2 times 4. In turn 3 that is at least 16 for the two sure ones
        // and at most 24 with the doubtful one; in turn 9 both bounds meet at 32.
        Assert.InRange(100 - enemy.Health, 8 * sure, 8 * (sure + maybe));
    }

    [Fact]
    public void CritsComeMoreOftenWithEveryUseUntilOneLands()
    {
        const ActiveAbilityType ordnance = ActiveAbilityType.DaemonicOrdnance;
        Configure(ordnance, $"{Numbers4}, extraCritDmg 0 0, extraCritChance 5 8");
        Configure(TriggeredAbilityType.DaemonicOrdnance_Crit, "nrOfHits_2 1");
        var unit = Battle.Add(Battle.You, 0, 0, unit =>
        {
            unit.ActiveAbilities.Add(ordnance);
            unit.PassiveAbilities.Add(TriggeredAbilityType.DaemonicOrdnance_Crit);
        });
        var enemy = Battle.Add(Battle.Foe, 4, 5);
        Use(health: 100, critChance: 5);
        Use(health: 92, critChance: 10);
        // Forces the critical hit instead of waiting for a lucky draw, and credits it to the
        // ordnance, so that the chance gathered so far must be given up.
        Battle.Run(DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, DSL.One, ordnance, new() { ForceCrit = true }), unit, enemy);
        // The expected health is worked out before the call, from whatever the forced hit has
        // left, so its damage need not be known.
        Use(health: enemy.Health - 8, critChance: 0);

        // Checks right after the use, before the round ends. Each use adds 5 to the chance at
        // level 1, so 5 and then 10 are expected, and 0 after the critical hit. The critical
        // damage must be back at 0 each time.
        void Use(int health, int critChance)
        {
            Battle.Use(unit, ordnance, Battle.Tile(4, 5));
            Assert.Equal((health, critChance, 0), (enemy.Health, unit.Stat(StatType.CriticalChance), unit.Stat(StatType.CriticalDamage)));
            if (critChance > 0) Battle.EndRound();
        }
    }

    [Fact]
    public void LeechesFeedOnWhatTheyDealt()
    {
        Configure(ActiveAbilityType.SpiritLeech, $"{Numbers4}, extraDmg 3, hpToHealPct 60");
        Piece leech = Battle.Add(Battle.You, 4, 4, With(ActiveAbilityType.SpiritLeech)), kin = Battle.Add(Battle.You, 4, 3, Of(UnitFaction.Vharrids));
        Piece enemy = Battle.Add(Battle.Foe, 4, 5), other = Battle.Add(Battle.Foe, 0, 8);
        // Both have to be wounded first, or healing could not show; they stand at 80 when the
        // leech attacks.
        Battle.Strike(other, leech, 20);
        Battle.Strike(other, kin, 20);
        Battle.Use(leech, ActiveAbilityType.SpiritLeech, enemy);
        // The enemy loses 2 times 4, and 60 percent of that, 4.8, arrives as 5 with the leech and
        // in full with its kin. The enemy ends up Pinned, but the extra damage for pinned targets
        // is not yet added to this very attack.
        Assert.Equal((92, 85, 85, true), (enemy.Health, leech.Health, kin.Health, enemy.Has(EffectType.Pinned)));
    }

    /// <summary>Hits that are drawn one by one hardly add up to a multiple of their number.</summary>
    [Theory]
    [InlineData(ActiveAbilityType.BloodyFury)]
    [InlineData(ActiveAbilityType.ShardgaleGrenadeLauncher)]
    public void AllHitsOfAUseAreEquallyHard(ActiveAbilityType ability)
    {
        Configure(ability, "minDmg 1, maxDmg 99, nrOfHits 50, extraHit 0, maxNrOfHits 50, range 2, damageProfile Physical");
        // Fifty hits of at most 99 take 4,950, so the enemy survives and no hit is lost.
        Piece unit = Battle.Add(Battle.You, 4, 4, With(ability)), enemy = Battle.Add(Battle.Foe, 4, 5, enemy => enemy.Health = 10_000);
        Battle.Use(unit, ability, enemy);
        // Without this an attack that does nothing would pass, as 10,000 is itself a multiple of
        // 50.
        Assert.InRange(enemy.Health, 1, 9_999);
        Assert.Equal(0, enemy.Health % 50);
    }

    /// <summary>
    /// The first hit of 4 kills the weak enemy, and the second goes to the one on the caster's
    /// other side, which is left with 96.
    /// </summary>
    [Fact]
    public void LeftOverHitsGoOnToOthers()
    {
        Configure(ActiveAbilityType.BloodyFury, $"{Numbers4}, extraHit 1, maxNrOfHits 4");
        var unit = Battle.Add(Battle.You, 4, 4, With(ActiveAbilityType.BloodyFury));
        Piece weak = Battle.Add(Battle.Foe, 4, 5, enemy => enemy.Health = 4), other = Battle.Add(Battle.Foe, 4, 3);
        Battle.Use(unit, ActiveAbilityType.BloodyFury, weak);
        Assert.Equal((false, 96), (weak.IsAlive, other.Health));
    }

    [Fact]
    public void WhatAnAttackCostsItsCaster()
    {
        Configure(ActiveAbilityType.SkarvelVrazz, $"{Numbers4}, hpPct 10");
        Configure(ActiveAbilityType.PokkaPokkaPokka, $"{Numbers4}, extraHits 1, maxNrOfHits 5, healthPct 10");
        Configure(ActiveAbilityType.RammingSpeed, $"{Numbers4}, extraDmg 0");
        Piece leader = Battle.Add(Battle.You, 4, 4, With(ActiveAbilityType.SkarvelVrazz)), gunner = Battle.Add(Battle.You, 3, 5, With(ActiveAbilityType.PokkaPokkaPokka));
        var ram = Battle.Add(Battle.You, 4, 7, With(ActiveAbilityType.RammingSpeed));
        var enemy = Battle.Add(Battle.Foe, 4, 5);
        // Brings the leader to 50 so that the test can tell which health the 10 percent are taken
        // from: 45 afterwards means 5 of the current health, where a tenth of the full 100 would
        // leave 40.
        Battle.Run(DSL.ChangeStat(DSL.Owner, new(StatType.Health, StatPart.Current), ChangeStatMode.Remove, DSL.Direct(50)), leader);
        Battle.Use(leader, ActiveAbilityType.SkarvelVrazz, enemy);
        Battle.Use(gunner, ActiveAbilityType.PokkaPokkaPokka, enemy);
        Assert.Equal((45, 90), (leader.Health, gunner.Health));
        // This attack does not use up the leader's ability or end its turn.
        Assert.False(leader.Entity.HasFlag(UnitFlag.ActiveAbilityUsed) || leader.Entity.HasFlag(UnitFlag.TurnFinished));
        // The ram starts two tiles away from the enemy, so being adjacent afterwards proves that
        // it moved; the charge costs it 4 health.
        Battle.Use(ram, ActiveAbilityType.RammingSpeed, enemy);
        Assert.Equal((96, true), (ram.Health, Battle.Runner.BattleQuery.AreEntitiesAdjacent(ram.Entity, enemy.Entity)));
    }

    [Fact]
    public void AThrownEnemyPushesTheOneBehindItAside()
    {
        Configure(ActiveAbilityType.LivingBatteringRam, $"{Numbers4}, stunChance 0");
        var unit = Battle.Add(Battle.You, 4, 4, With(ActiveAbilityType.LivingBatteringRam));
        Piece target = Battle.Add(Battle.Foe, 4, 5), blocker = Battle.Add(Battle.Foe, 4, 7);
        Battle.Use(unit, ActiveAbilityType.LivingBatteringRam, target);
        // The target is thrown two tiles, from 4/5 to 4/7, and loses 2 times 4 and 10; the blocker
        // loses 10 as well.
        Assert.Equal((82, 90, "4/7"), (target.Health, blocker.Health, target.Place));
        // Where the blocker ends up is left open; it only has to make room.
        Assert.NotEqual("4/7", blocker.Place);
    }

    /// <summary>
    /// Fits the target to the way the ability is aimed, so that one theory can cover all kinds.
    /// Self-casting is asked first and wins over aiming at a tile; a tile-aimed ability gets the
    /// tile the target stands on, any other the target itself.
    /// </summary>
    private IEntity GetTarget(ActiveAbilityType ability, Piece caster, Piece target)
    {
        var options = Battle.Runner.AbilitiesDatabase.GetActive(ability).TargetingOptions;
        return options.IsSelfCasting ? caster.Entity : options.IsTileTargeting ? target.Entity.GetMainTile(Battle.State)! : target.Entity;
    }
}
