/*
 * Tests the arithmetic of attacks in two ways: one scripted battle is checked draw by draw and
 * report by report, and a thousand random attacks are compared with the battle's own predictions.
 * In the scripted one, Verify runs a step, the listener notes what the generator draws, and Tell
 * turns the new output into short sentences. Units must be added through this class's Add, since
 * Tell finds their names there. xUnit creates a new instance for each test, so the tests share no
 * battle.
 */
using System.Text.RegularExpressions;
using KalnCore;

namespace KalnBattle.Tests;

/// <summary>
/// One battle with every kind of attack. The generator's numbers are fixed by its seed; what is drawn, in which order, and what follows from
/// it are worked out by hand from the rules.
/// </summary>
public partial class ScriptedBattleTests : IRngEventListener
{
    private readonly List<(string Name, Piece Piece)> _pieces = [];
    /// <summary>
    /// Handed to the battle and listened to by this class; with a generator of its own the battle
    /// would draw unnoticed.
    /// </summary>
    private readonly IntBasedMersenneTwister _random = new(Battle.Seed);
    private readonly List<string> _draws = [];
    private readonly Battle _battle;

    public ScriptedBattleTests()
    {
        _battle = new(_random);
        _battle.Configuration.Damage = new()
        {
            ArmorPercentage = 50, DamageSpreadPercentage = 20, AllowOverkill = true, OverkillDmgPctOfHealth = 50,
            DamageProfiles = new()
            {
                { DamageProfileType.Physical, new(DamageProfileType.Physical, 0, null) },
                { DamageProfileType.Piercing, new(DamageProfileType.Piercing, 40, null) },
            },
        };
        var claws = new AbilityConfiguration();
        claws.Add(AbilityVariableType.dmg, new List<int> { 7 });
        _battle.Configuration.Abilities.Add(TriggeredAbilityType.BirdClaw, claws);
        var bombs = new AbilityConfiguration();
        bombs.Add(AbilityVariableType.dmg, new List<int> { 12 });
        // Tiles are drawn from a shrinking list: six picks give the ranges 0-5 down to 0-0, and
        // two more from the eight beyond give 0-7 and 0-6.
        bombs.Add(AbilityConstantType.nrOfTilesToHit_1, 6);
        bombs.Add(AbilityConstantType.nrOfTilesToHit_2, 2);
        _battle.Configuration.Abilities.Add(ActiveAbilityType.Bombardment, bombs);
    }

    /// <summary>
    /// Each step takes up the health, armour and generator position that the last one left, so a
    /// step added, removed or moved changes the numbers expected after it.
    /// </summary>
    [Fact]
    public void EveryKindOfAttackFollowsTheRules()
    {
        // A critical hit is 20 + 8 = 28, and a fifth of that is 5.6 either way, which gives 22-34.
        // Without the 8 it is 16-24.
        var knight = Add("Knight", Battle.You, 1, 1, unit => (unit.Damage, unit.CritChance, unit.CritDamage, unit.Weapons) = (20, 75, 8, [new() { Hits = 3 }]));
        // Of the first 28 the armour takes 14, which leaves health 86 and armour 11. Of the next
        // 23 it can take only its last 11, so health loses 12 and stands at 74. A block takes 5
        // off, so 27 becomes 22. The very last hit would be 18 - 5 = 13, but is reported as the 5
        // health that were left.
        var guard = Add("Guard", Battle.Foe, 1, 2, unit => (unit.Armor, unit.BlockChance, unit.BlockDamage) = (25, 50, 5));
        var doctor = Add("Doctor", Battle.You, 0, 1, unit => unit.ActiveAbilities.Add(ActiveAbilityType.Heal));

        var archer = Add("Archer", Battle.You, 1, 5, unit => (unit.Damage, unit.Traits, unit.Weapons) =
            (25, [UnitTrait.Ranged], [new() { Hits = 2, Range = 3, DamageProfileType = DamageProfileType.Piercing }]));
        // Shots of 20 to 30 meet the shield of 10 first. Of the other 10 to 20 only 4 to 8 pass
        // the armour, so with the shield's part the range is 14-18, and the 15 drawn costs 5
        // health. With the shield gone, the second range is 8-18.
        var witch = Add("Witch", Battle.Foe, 2, 7, unit => unit.FixedArmor = 12);

        var giant = Add("Giant", Battle.You, 7, 0, unit => (unit.Damage, unit.PassiveAbilities) = (30, [TriggeredAbilityType.BlisteringAssault]));
        var phoenix = Add("Phoenix", Battle.Foe, 7, 1, unit => (unit.Health, unit.PassiveAbilities) = (25, [TriggeredAbilityType.AutoRevive]));
        Add("Mouse", Battle.Foe, 7, 2, unit => unit.Health = 10);

        var mortar = Add("Mortar", Battle.You, 4, 8, unit =>
            (unit.Traits, unit.ActiveAbilities, unit.Weapons) = ([UnitTrait.Ranged], [ActiveAbilityType.Bombardment], [new() { Hits = 1, Range = 4 }]));
        var near = Add("Near", Battle.Foe, 7, 7);
        Add("Far", Battle.Foe, 8, 7);

        var smith = Add("Smith", Battle.You, 5, 4, unit => unit.ActiveAbilities.Add(ActiveAbilityType.Repair));
        var robot = Add("Robot", Battle.You, 4, 3, unit => unit.Traits.Add(UnitTrait.Mechanical));
        var sentry = Add("Sentry", Battle.Foe, 4, 6, unit => (unit.Traits, unit.Weapons) = ([UnitTrait.Ranged], [new() { Hits = 1, Range = 2 }]));

        _battle.Start();
        _battle.AddEffect(guard.Entity, EffectType.BirdClaw_CounterAttack, 9);
        _battle.AddEffect(sentry.Entity, EffectType.Overwatch_AutoAttack, 9);
        _battle.Run(_battle.DSL.CreateShield(_battle.DSL.Owner, _battle.DSL.Direct(10), friendly: true), witch);
        _battle.EndRound();
        // Draws of the setup are not noted, though any that were made have moved the generator on.
        _random.AddListener(this);

        // Each hit draws whether it is critical, its damage, and whether it is blocked. A critical hit has 8 more before the spread of a fifth,
        // and armour takes half of it. A block that has failed is not tried again in the same attack. In the end the guard strikes at all around.
        Verify(
            () => _battle.Attack(knight, guard),
            "75%: yes, 22-34: 28, 50%: no, 75%: yes, 22-34: 23, 75%: yes, 22-34: 29, 7-7: 7, 7-7: 7",
            "Guard -28 critical (86 11 0), Guard -23 critical (74 0 0), Guard -29 critical (45 0 0), Knight -7 (93 0 0), Doctor -7 (93 0 0)");

        // It has struck back once in this turn. After a hit that is not critical the others cannot be.
        Verify(
            () => _battle.Attack(knight, guard),
            "75%: yes, 22-34: 27, 50%: yes, 75%: no, 16-24: 23, 50%: yes, 16-24: 18, 50%: yes",
            "Guard -22 critical blocked (23 0 0), Guard -18 blocked (5 0 0), Guard -5 blocked (0 0 0), Guard falls");

        Verify(() => _battle.Use(doctor, ActiveAbilityType.Heal, knight), "", "Knight +7 (100)");

        // The shield takes 10 of 20 to 30. Of the rest the fixed armour takes 12, but 40 % pass it.
        Verify(() => _battle.Attack(archer, witch), "14-18: 15, 8-18: 16", "Witch -15 (95 0 0), Witch -16 (79 0 0)");

        // Two targets. It takes half as much again as a unit's health to destroy it for good.
        Verify(
            () => _battle.Attack(giant, phoenix), "24-36: 36, 24-36: 27",
            "Phoenix -25 (0 0 0), Mouse -10 overkill (0 0 0), Phoenix rises, Mouse falls");
        // The 36 drawn is less than 25 * 1.5 = 37.5, so the phoenix rises, while 27 is more than
        // the mouse's 15. The report of rising tells no health, so it is read from the unit.
        Assert.Equal(25, phoenix.Health);

        // All six tiles around and two of the eight beyond, nearest first.
        Verify(
            () => _battle.Use(mortar, ActiveAbilityType.Bombardment, _battle.Tile(7, 7)),
            "0-5: 2, 0-4: 2, 0-3: 1, 0-2: 2, 0-1: 0, 0-0: 0, 0-7: 5, 0-6: 5, 12-12: 12, 12-12: 12", "Near -12 (88 0 0), Far -12 (88 0 0)");

        // The sentry in row 6 reaches two tiles, so the step from row 3 to row 4 brings the robot
        // into its range. The shot is 10 with a fifth either way.
        Verify(() => _battle.Move(robot, 4, 4), "8-12: 8", "Robot -8 (92 0 0)");
        Verify(() => _battle.Use(smith, ActiveAbilityType.Repair, robot), "", "Robot repaired (100)");
    }

    /// <summary>Without a spread, blocks and critical hits nothing is left to chance.</summary>
    [Fact]
    public void AttacksDealWhatWasPredicted()
    {
        // Must come before Start, which sets the battle up from the configuration. With a spread,
        // a hit could fall short of the predicted maximum, which is what the test compares.
        _battle.Configuration.Damage.DamageSpreadPercentage = 0;
        (Piece Attacker, Piece Defender)[] pairs =
        [
            (Add("Knight", Battle.You, 1, 1), Add("Guard", Battle.Foe, 1, 2)),
            (Add("Archer", Battle.You, 7, 1, unit => unit.Traits.Add(UnitTrait.Ranged)), Add("Witch", Battle.Foe, 7, 4)),
        ];
        _battle.Start();
        EffectType[] bonuses =
        [
            EffectType.Test_AdditionModifier, EffectType.Test_MultiplyModifier, EffectType.Test_CappedModifier, EffectType.Test_AdditionDefenderModifier,
            EffectType.Test_MultiplyDefenderModifier, EffectType.Test_CappedDefenderModifier, EffectType.Test_AdditionalHit,
            EffectType.Test_ExtraHit,
        ];
        foreach (var type in Enum.GetValues<EffectConfigType>()) _battle.Runner.InternalBattleQuery.AddOrSetEffectConfig(type, 15);
        var random = new Random(1);
        for (int i = 0; i < 1000; i++)
        {
            var (attacker, defender) = pairs[i % 2];
            // Rounds 0 to 98 have no bonus. Then every hundredth round gives all four units
            // another: round 99 picks 99 / 100 = 0, round 199 picks 1, and round 899 begins again
            // with 8 % 8 = 0.
            if (i % 100 == 99)
                foreach (var (_, piece) in _pieces) _battle.AddEffect(piece.Entity, bonuses[i / 100 % bonuses.Length], 1000);
            attacker.Entity.GetComponent<AttackComponent>().Initialize(random.Next(80));
            attacker.Entity.GetComponent<WeaponsComponent>().Initialize([Weapon(range: null), Weapon(range: 3), Weapon(range: null), Weapon(range: 4)]);
            // Set anew in each round, so that losses do not add up over the thousand attacks.
            defender.Entity.GetComponent<HealthComponent>().Initialize(1500);
            defender.Entity.GetComponent<NumberOfMembersComponent>().Initialize(random.Next(1, 30));
            defender.Entity.GetComponent<ArmorComponent>().Initialize(random.Next(60));
            defender.Entity.GetComponent<ShieldComponent>().Initialize(random.Next(2) * random.Next(60));
            defender.Entity.GetComponent<ShieldComponent>().Friendly = true;
            defender.Entity.GetComponent<FixedArmorComponent>().Initialize(random.Next(20));

            // The components were changed directly, not by a message, so values cached earlier
            // must go before the prediction is made.
            _battle.Runner.OperationProcessor.InvalidateCaches();
            var predicted = _battle.Runner.BattleQuery.GetNormalAttackPrediction(attacker.Entity, defender.Entity, attacker.Entity.GetUnitPosition(_battle.State));
            var (health, armor, shield) = (defender.Health, defender.Armor, defender.Stat(StatType.Shield));
            _battle.Attack(attacker, defender);
            Assert.Equal(
                (predicted.AccurateHealthDamage.Max, predicted.AccurateArmorDamage.Max, predicted.AccurateShieldDamage.Max),
                (health - defender.Health, armor - defender.Armor, shield - defender.Stat(StatType.Shield)));
        }

        WeaponProfile Weapon(int? range) =>
            new() { Hits = random.Next(1, 5), Range = range, DamageProfileType = random.Next(2) == 0 ? DamageProfileType.Physical : DamageProfileType.Piercing };
    }

    private Piece Add(string name, PlayerId player, int column, int row, Action<UnitConfiguration>? configure = null)
    {
        var piece = _battle.Add(player, column, row, configure);
        _pieces.Add((name, piece));
        return piece;
    }

    /// <param name="draws">The probability or the range of each draw, and its result.</param>
    /// <param name="reports">What the battle tells, with the health, armour and shield that are left.</param>
    private void Verify(Action action, string draws, string reports)
    {
        _draws.Clear();
        // Output holds the text of the whole battle, so its length now marks where this step's
        // part begins.
        int before = _battle.Output.Length;
        action();
        // What stands before the first "Action=" is no step and is skipped.
        var steps = _battle.Output[before..].Split("Action=").Skip(1).Select(Tell).Where(text => text != null);
        Assert.Equal(draws, string.Join(", ", _draws));
        Assert.Equal(reports, string.Join(", ", steps));
    }

    void IRngEventListener.HandleOnRngEventCreated(RngEvent draw)
    {
        // The maximum in the event's text is exclusive: "min 22, max 35" is noted as 22-34. An
        // event without a range is read as a chance.
        var range = Range().Match(draw.Event);
        _draws.Add(range.Success
            ? $"{range.Groups[1]}-{int.Parse(range.Groups[2].Value) - 1}: {draw.Output}"
            : $"{Probability().Match(draw.Event).Groups[1]}%: {(draw.Output == "True" ? "yes" : "no")}");
    }

    private string? Tell(string step)
    {
        var lines = step.Split('\n', StringSplitOptions.TrimEntries);
        // "Tag=Amount:28" becomes the entry Amount with 28. A tag that occurs twice in one step
        // throws.
        var tags = lines.Where(line => line.StartsWith("Tag=")).Select(line => line[4..].Split(':')).ToDictionary(tag => tag[0], tag => tag[1]);
        // Read before the kind of step is looked at, so even a step that is then dropped needs
        // "Entity=" in its first line.
        string id = lines[0].Split("Entity=")[1];
        string name = _pieces.Find(piece => $"{piece.Piece.Id}" == id).Name;
        return lines[0].Split(' ')[0] switch
        {
            "UnitDamaged" =>
                $"{name} -{tags["Amount"]}{If("Attack_DidCrit", "critical")}{If("Attack_DidBlock", "blocked")}{If("Attack_WasOverkill", "overkill")}"
                + $" ({tags["UnitStats_RemainingHealth"]} {tags["UnitStats_RemainingArmor"]} {tags["UnitStats_RemainingShield"]})",
            "HealInfo" => $"{name} +{tags["Amount"]} ({tags["UnitStats_RemainingHealth"]})",
            "RepairInfo" => $"{name} repaired ({tags["UnitStats_RemainingHealth"]})",
            "RemoveUnit" => $"{name} falls",
            "Revive" => $"{name} rises",
            _ => null,
        };

        // A missing tag throws, so each damage report must carry all three that are asked for.
        string If(string tag, string text) => tags[tag] == "1" ? " " + text : "";
    }

    [GeneratedRegex(@"min (-?\d+), max (-?\d+)")]
    private static partial Regex Range();

    [GeneratedRegex(@"probability (\d+)")]
    private static partial Regex Probability();
}
