/*
 * Checks how units answer attacks on themselves or on others, and enemies that move, appear or use
 * abilities near them. Each test places pieces on both sides, sets off the reaction with a hit, a
 * move, a raised event or an end of turn, and compares what is left. Health starts at 100. A plain
 * hit costs 10 and a configured strike 7, so the remainder tells which of them landed. Numbers
 * with two values are listed by level, and level 2 takes the second.
 */
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>What units make of attacks on them and on others, and of what enemies do near them.</summary>
public class ReactionAbilityTests : AbilityBench
{
    /// <summary>
    /// Differs from the 10 of a plain hit: 83 means one hit and one strike, 93 a strike alone.
    /// </summary>
    private const string Strong = "minDmg 7, maxDmg 7, nrOfHits 1";

    public ReactionAbilityTests()
    {
        // xUnit builds a new instance for each case, so this runs before each one. It gives all
        // damage types a profile, which the tests that hit with blast or psychic damage rely on.
        foreach (var type in Enum.GetValues<DamageProfileType>()) Battle.Configuration.Damage.DamageProfiles.Add(type, new(type, 0, null));
    }

    private Piece AddFriend(int column, int row, Action<UnitConfiguration>? configure = null) => Battle.Add(Battle.You, column, row, configure);
    private Piece AddEnemy(int column, int row, Action<UnitConfiguration>? configure = null) => Battle.Add(Battle.Foe, column, row, configure);

    /// <summary>A hit of 10 damage on the owner.</summary>
    [Theory]
    [InlineData(TriggeredAbilityType.VulnerableToFlameAndBlast, DamageProfileType.Blast, "hp 3 5, dmgPctReduction 0, dmgReductionPct 0 0", 15)]
    [InlineData(TriggeredAbilityType.VulnerableToFlameAndBlast, DamageProfileType.Physical, "hp 3 5, dmgPctReduction 0, dmgReductionPct 0 0", 10)]
    [InlineData(TriggeredAbilityType.VulnerableToMelee, DamageProfileType.Physical, "hp 3 5, dmgPctReduction 0, dmgReductionPct 0 0", 15)]
    [InlineData(TriggeredAbilityType.TheWildHost, DamageProfileType.Physical, Strong + ", hp 3 5, dmgPctReduction 0, dmgReductionPct 0 0", 15)]
    [InlineData(TriggeredAbilityType.VinculorBody, DamageProfileType.Physical, "dmgReduction 3 5", 5)]
    [InlineData(TriggeredAbilityType.TerrorsLament, DamageProfileType.Physical, "dmgReduction 3 5, hitsReduction 1", 5)]
    public void SomeAttacksHurtMoreOrLess(TriggeredAbilityType ability, DamageProfileType profile, string numbers, int damage)
    {
        // At level 2 the second value counts, so 10 becomes 10 + 5 = 15 or 10 - 5 = 5. The
        // physical hit on the unit that is vulnerable to flame and blast stays at 10.
        Configure(ability, numbers);
        var unit = AddFriend(4, 4, With(ability, level: 2));
        Hit(AddEnemy(4, 5), unit, profile: profile);
        Assert.Equal(100 - damage, unit.Health);
    }

    [Theory]
    [InlineData(3, 1, 5, null)]
    [InlineData(3, 3, 10, null)]
    [InlineData(3, 1, 5, UnitTrait.Immune)]
    public void ALamentTakesTheEdgeOffEnemiesBesideIt(int hits, int distance, int damage, UnitTrait? trait)
    {
        Configure(TriggeredAbilityType.TerrorsLament, "dmgReduction 5 5, hitsReduction 1");
        AddFriend(4, 4, With(TriggeredAbilityType.TerrorsLament));
        var friend = AddFriend(4, 4 + distance + 1);
        Hit(AddEnemy(4, 4 + distance, unit => { if (trait is { } protection) unit.Traits.Add(protection); }), friend, hits: hits);
        // Beside the lament an enemy loses one hit and half its damage: 2 hits of 5 leave 90. An
        // immune enemy keeps all three hits, but they still cost only 5 each. From three tiles
        // away nothing changes.
        Assert.Equal(100 - damage * (distance == 1 && trait == null ? hits - 1 : hits), friend.Health);
    }

    [Fact]
    public void SaviorsDoNotHandDamageToEachOtherForEver()
    {
        Configure(TriggeredAbilityType.SaviorProtocols, "chance 100");
        // Both have the ability with a chance of 100, so a blow that could be passed on twice
        // would go back and forth. The second hero has to keep it.
        Piece[] heroes = [AddFriend(4, 4, Savior), AddFriend(4, 5, Savior)];
        var stranger = AddFriend(5, 4);
        var enemy = AddEnemy(4, 3);
        Hit(enemy, heroes[0]);
        Hit(enemy, stranger);
        // The stranger is not of the heroes' faction and bears its own hit.
        Assert.Equal((100, 90, 90), (heroes[0].Health, heroes[1].Health, stranger.Health));

        static void Savior(UnitConfiguration unit) => (With(TriggeredAbilityType.SaviorProtocols) + Of(UnitFaction.Vuo))(unit);
    }

    [Fact]
    public void SummonsThatComeNearAreStruck()
    {
        Configure(TriggeredAbilityType.SavageKiller, Strong);
        Battle.Define("Summon", With(UnitTrait.Summon));
        AddFriend(4, 4, With(TriggeredAbilityType.SavageKiller));
        var (summon, other) = (AddEnemy(4, 7, With(UnitTrait.Summon)), AddEnemy(3, 7));
        var friend = AddFriend(0, 0, With(UnitTrait.Summon) + (unit => unit.Movement = 0)); // acts by itself
        Battle.Move(summon, 4, 5);
        // Ends up beside the killer just like the summon, but without the trait it is left alone.
        Battle.Move(other, 3, 5);
        // With no movement the friend stays in its corner until this moves it. It is a summon as
        // well, but on the killer's own side, so it is not struck.
        Battle.Run(DSL.MoveUnit(DSL.Owner, DSL.Get(Battle.Tile(4, 3))), friend);
        Assert.Equal((93, 100, 100), (summon.Health, other.Health, friend.Health));
        // Appearing next to the killer counts like walking there. The owner is an enemy, so the
        // new summon is struck.
        Battle.Run(DSL.Spawn(DSL.Owner, DSL.Get(Battle.Tile(5, 4)), "Summon", default), other);
        Settle();
        Assert.Equal(93, Battle.Tile(5, 4).GetUnit(Battle.State)!.GetStat(StatType.Health, StatPart.Current));
    }

    /// <summary>
    /// A real ability used beside the killer costs 7, while a move or normal attack costs nothing.
    /// The far enemy uses the same ability three tiles away and goes free.
    /// </summary>
    [Theory]
    [InlineData(ActiveAbilityType.HereWeCome, 93)]
    [InlineData(ActiveAbilityType.ArmouredMight_Move, 100)]
    [InlineData(ActiveAbilityType.Brem_NormalAttack, 100)]
    public void EnemiesBesideItShouldNotUseAbilities(ActiveAbilityType ability, int health)
    {
        Configure(TriggeredAbilityType.SavageKiller, Strong);
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.SavageKiller));
        var (near, far) = (AddEnemy(4, 5), AddEnemy(4, 7));
        foreach (var enemy in new[] { near, far }) Raise(EventTriggerType.PreUnitAbility, enemy, unit, ability);
        Assert.Equal((health, 100), (near.Health, far.Health));
    }

    /// <summary>
    /// Both conditions are needed: the trait and a distance within the range of 2. The third case
    /// is near enough but has another trait.
    /// </summary>
    [Theory]
    [InlineData(UnitTrait.Thessik, 2, 93)]
    [InlineData(UnitTrait.Thessik, 3, 100)]
    [InlineData(UnitTrait.Ranged, 2, 100)]
    public void ReachingOutWithTheMindIsDangerousNearby(UnitTrait trait, int distance, int health)
    {
        Configure(TriggeredAbilityType.SoulHunger, Strong + ", range 2");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.SoulHunger));
        var enemy = AddEnemy(4, 4 + distance, With(trait));
        Raise(EventTriggerType.UnitActiveAbility, enemy, unit, ActiveAbilityType.HereWeCome);
        Assert.Equal(health, enemy.Health);
    }

    /// <summary>Marked at the start of the next turn, struck at that of the one after.</summary>
    [Fact]
    public void TheHostTakesRevengeWhereItsAttackersStood()
    {
        // The extra damage is set to 0 here, so the 7 that is lost later comes from the revenge
        // alone.
        Configure(TriggeredAbilityType.TheWildHost, Strong + ", hp 0, dmgPctReduction 0, dmgReductionPct 0 0");
        var host = AddFriend(4, 4, With(TriggeredAbilityType.TheWildHost));
        var (attacker, other) = (AddEnemy(4, 5), AddEnemy(4, 3));
        AddEnemy(8, 8);
        Hit(attacker, host);
        Battle.EndRound();
        // The first end of a round only marks the tile of the attacker. Passing onlyActive as
        // false finds the mark even if it is not active yet.
        Assert.Equal((100, true), (attacker.Health, Battle.Tile(4, 5).HasEffect(Battle.State, EffectType.TheWildHost_Tile, onlyActive: false)));
        Battle.EndRound();
        Assert.Equal((93, 100), (attacker.Health, other.Health));
        Battle.EndRound();
        // The mark is used up: the attacker still stands there and is not struck again.
        Assert.Equal(93, attacker.Health);
    }

    [Theory]
    [InlineData(3, 2)]
    [InlineData(2, 0)]
    public void TheMindsOfEnemiesMakeItFaster(int victims, int extraMovement)
    {
        Configure(TriggeredAbilityType.RealityUnbound, "extraMovement 2, extraRange 1, extraMaxDmg 5 5");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.RealityUnbound));
        AddFriend(0, 0);
        Piece[] enemies = [AddEnemy(4, 5), AddEnemy(4, 3), AddEnemy(5, 4)];
        // The first hits are psychic and the rest physical, so each case has three hits and
        // differs just in how many of them count.
        for (var i = 0; i < 3; i++) Hit(unit, enemies[i], profile: i < victims ? DamageProfileType.Psychic : DamageProfileType.Physical);
        // Each psychic victim adds 5 to the maximum damage, so two give 10. The 2 extra movement
        // come all at once with the third victim.
        Assert.Equal((3 + extraMovement, 5 * victims), (unit.Movement, unit.Stat(StatType.ExtraMaxDamage)));
        // Both gains last for the turn alone.
        Battle.EndTurn(Battle.You);
        Assert.Equal((3, 0), (unit.Movement, unit.Stat(StatType.ExtraMaxDamage)));
    }

    [Fact]
    public void TheLeavingAreStruck()
    {
        // The numbers belong to HatefulAssault, although the unit is given the ability for the
        // extra attack.
        Configure(TriggeredAbilityType.HatefulAssault, Strong + ", extraDmg 0 0");
        AddFriend(4, 4, With(TriggeredAbilityType.HatefulAssault_ExtraAttack));
        var enemy = AddEnemy(4, 6);
        // Coming to row 5 is free and leaving it costs 7. The second round trip shows that the
        // strike can be repeated.
        foreach (var (row, health) in new[] { (5, 100), (6, 93), (5, 93), (6, 86) })
        {
            Battle.Move(enemy, 4, row);
            Assert.Equal(health, enemy.Health);
        }
    }

    /// <summary>Attacks on a mind, in reach of the contagion.</summary>
    [Theory]
    [InlineData(UnitTrait.Thessik, DamageProfileType.Psychic, 1, 95)]
    [InlineData(UnitTrait.Thessik, DamageProfileType.Physical, 1, 100)]
    [InlineData(UnitTrait.Thessik, DamageProfileType.Psychic, 3, 100)]
    [InlineData(UnitTrait.Ranged, DamageProfileType.Psychic, 1, 100)]
    public void ABellTurnsMindsAgainstThemselves(UnitTrait trait, DamageProfileType profile, int distance, int health)
    {
        // At level 2 the bell deals 5. The attacker is hurt if it has the right trait, uses
        // psychic damage and stands near; each of the last three cases breaks one of these
        // conditions.
        Configure(TriggeredAbilityType.CursedPlagueBell, "dmg 3 5, nrOfHits 1, extraMovement 1");
        // Zeros keep the contagion itself from changing any armour.
        Configure(TriggeredAbilityType.ContagionsOfOshpel_AddEffect, "armorReduction 0, armorReduction2 0");
        var bell = AddFriend(4, 4, With(TriggeredAbilityType.CursedPlagueBell, 2, UnitTrait.ContagionsOfOshpel));
        var enemy = AddEnemy(4, 4 + distance, With(trait));
        Hit(enemy, bell, profile: profile);
        Assert.Equal(health, enemy.Health);
    }

    [Fact]
    public void AHazeSpreadsDamageToOthersBesideBoth()
    {
        Configure(TriggeredAbilityType.HazeOfCorruption, "extraDmg 3 3, nrOfHits 1, dmgPct 50, dmgPctReduction 50");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.HazeOfCorruption));
        // Near stands beside both the unit and its target. Far is beside the target but two tiles
        // from the unit, so it gets no effect.
        var (target, near, far) = (AddEnemy(4, 5), AddEnemy(5, 5), AddEnemy(4, 6));
        Raise(EventTriggerType.PreUnitAbility, unit, target);
        Assert.Equal((true, false), (near.Entity.GetOwnedEffect(Battle.State, EffectType.HazeOfCorruption_DamageTransfer) != null,
            far.Entity.GetOwnedEffect(Battle.State, EffectType.HazeOfCorruption_DamageTransfer) != null));
    }

    [Theory]
    [InlineData(1, 16)]
    [InlineData(2, 8)]
    [InlineData(3, 5)]
    public void PainIsSharedOut(int broods, int damage)
    {
        Configure(TriggeredAbilityType.SynapticBacklash, "range 2, dmgPct 80, unitIds Brood");
        Battle.Define("Brood");
        var unit = AddFriend(4, 4, With(TriggeredAbilityType.SynapticBacklash));
        Piece[] sharers = [.. Enumerable.Range(0, broods).Select(i => Battle.Add("Brood", Battle.You, 3 + i, 3))];
        var enemy = AddEnemy(4, 5, attacker => (attacker.CritChance, attacker.CritDamage) = (100, 10));
        Hit(enemy, unit);
        // The critical hit deals 10 + 10 = 20, and the unit still bears all of it.
        Assert.Equal(80, unit.Health);
        // 80 percent of 20 is 16, split evenly and rounded down: 16 for one, 8 for two, and 5 for
        // each of three.
        Assert.All(sharers, sharer => Assert.Equal(100 - damage, sharer.Health));
    }

    [Fact]
    public void AMedicHealsTheFirstHitOfEachAttack()
    {
        Configure(TriggeredAbilityType.MedicusVerimont, "hpToHeal 3 5");
        var medic = AddFriend(4, 4, With(TriggeredAbilityType.MedicusVerimont, level: 2));
        var (near, far) = (AddFriend(4, 5), AddFriend(4, 7));
        var enemy = AddEnemy(4, 6);
        foreach (var friend in new[] { medic, near, far }) Hit(enemy, friend, hits: 2);
        // Two hits cost 20 and the medic gives back 5 once, not once per hit. It does not heal
        // itself, nor a friend three tiles away.
        Assert.Equal((80, 85, 80), (medic.Health, near.Health, far.Health));
    }

    [Fact]
    public void ATraitorStrikesAgainWhenItHasKilledOnce()
    {
        Configure(TriggeredAbilityType.TheBetrayer, Strong + ", range 3 3");
        Configure(ActiveAbilityType.Brem_NormalAttack, "");
        // Has to follow Configure, which creates the entry that is read back here.
        Battle.Configuration.Abilities.GetActive(ActiveAbilityType.Brem_NormalAttack).AttackRangeType = AttackRangeType.Normal;
        var traitor = AddFriend(4, 4, With(TriggeredAbilityType.TheBetrayer));
        var friend = AddFriend(4, 8, With(UnitTrait.Boss));
        var (victim, enemy) = (AddEnemy(4, 5), AddEnemy(0, 0));
        Battle.Attack(traitor, victim);
        // The traitor's attack costs 10 and the extra strike 7.
        Assert.Equal(100 - 10 - 7, victim.Health);
        Battle.Strike(traitor, victim, 100);
        Assert.True(traitor.Has(EffectType.TheBetrayer));
        Battle.EndRound();
        // After the kill the strike of 7 falls on its own side at the end of the round, and the
        // remaining enemy is left alone.
        Assert.Equal((93, 100), (friend.Health, enemy.Health));
    }
}
