/*
 * Checks which target a playbook picks and what it thinks the use is worth, mostly from short
 * texts that describe the board. Each test adds units, calls ConfigureAbilities and Start, and
 * then evaluates the playbook directly, so no turn is played. Where an action is wanted, the
 * ability is given to the caster only after the start, through the operation processor. A missing
 * evaluation or action counts as keeping the ability.
 */
namespace KalnBattle.Tests;

/// <summary>How a unit at (4, 4) uses abilities of the earlier roster. All their numbers are 1.</summary>
public class PlaybookUseTests
{
    /// <param name="others">
    /// F for friends and E for enemies, with column and row; s for summons, r for ranged ones, a for those that hit hard, w for the weak, x for what explodes, o for things that harm nobody.
    /// Beside (4, 4) are (4, 3), (3, 4), (5, 4) and (4, 5).
    /// </param>
    /// <param name="expected">The place of the target and what the use is worth. Nothing when the ability is kept.</param>
    [Theory]
    [InlineData(ActiveAbilityType.NaturesStrike, "E45 E54 E34", "")]
    [InlineData(ActiveAbilityType.NaturesStrike, "E45s E54s", "4/4 4")]
    [InlineData(ActiveAbilityType.Nightripple, "E45 E54 E07 E08", "4/4 2")]
    [InlineData(ActiveAbilityType.Nightripple, "E45 E06 E07 E08", "")]
    [InlineData(ActiveAbilityType.Blizzard, "E45 E54 E08s", "4/4 2")]
    [InlineData(ActiveAbilityType.Blizzard, "E45 E54 E08", "")]
    [InlineData(ActiveAbilityType.Taunt, "E45", "")]
    [InlineData(ActiveAbilityType.Taunt, "E45 E54 E34", "4/4 0.7222")]
    [InlineData(ActiveAbilityType.RoyalFanfare, "F45s E08", "")]
    [InlineData(ActiveAbilityType.RoyalFanfare, "F45s F54 E08", "4/4 2.5")]
    [InlineData(ActiveAbilityType.RockForm, "E45 E54 E34", "")]
    [InlineData(ActiveAbilityType.UnleashGrindomat, "E45a E54r", "5/4 1073741834")]
    [InlineData(ActiveAbilityType.Duel, "E45 E54a E34a", "5/4 50")]
    [InlineData(ActiveAbilityType.Meteorite, "E45a E54w", "5/4 10")]
    [InlineData(ActiveAbilityType.SwordStorm, "E45 E34", "")]
    [InlineData(ActiveAbilityType.RapidShot, "E45w E54", "4/5 0")]
    [InlineData(ActiveAbilityType.RapidShot, "E45w E54 E08", "")]
    [InlineData(ActiveAbilityType.ChainLightning, "E45 E08", "")]
    [InlineData(ActiveAbilityType.WormAttack, "E45", "")]
    [InlineData(ActiveAbilityType.WormAttack, "E45s", "4/5")]
    [InlineData(ActiveAbilityType.TheQuickening, "E46 F45", "4/5 3")]
    [InlineData(ActiveAbilityType.PinDown, "F45 E54", "5/4 1")]
    [InlineData(ActiveAbilityType.PinDown, "E45o", "")]
    [InlineData(ActiveAbilityType.FragBomb, "E45 F54", "4/5")]
    [InlineData(ActiveAbilityType.FragBomb, "E45 F55", "")] // it would burst beside the friend
    [InlineData(ActiveAbilityType.ProperKilly_NormalAttack, "E45w E54", "5/4")] // it would rather kill if it did not look for the healthiest
    [InlineData(ActiveAbilityType.Brem_NormalBossAttack, "E45x", "4/5")]
    public void Uses(ActiveAbilityType type, string others, string expected)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        var caster = battle.Add(Battle.You, 4, 4);
        // Each word is a side, a one-digit column, a one-digit row and at most one mark: E54a is
        // an enemy at (5, 4) with damage 50. The marks are read from the end of the word, so a
        // word without one ends in its row and matches none of them.
        foreach (var other in others.Split(' '))
            battle.Add(other[0] == 'F' ? Battle.You : Battle.Foe, other[1] - '0', other[2] - '0', unit =>
            {
                if (other.EndsWith('s')) unit.Traits.Add(UnitTrait.Summon);
                if (other.EndsWith('r')) unit.Traits.Add(UnitTrait.Ranged);
                if (other.EndsWith('a')) unit.Damage = 50;
                if (other.EndsWith('w')) unit.Health = 1;
                if (other.EndsWith('x')) unit.PassiveAbilities = [TriggeredAbilityType.Explosive];
                // Leaves early for all but things, which get both the trait and a damage of 0.
                if (!other.EndsWith('o')) return;
                unit.Traits.Add(UnitTrait.Object);
                unit.Damage = 0;
            });
        battle.ConfigureAbilities();
        battle.Start();
        // The caster was added without abilities, so it gets the one in question here, in the
        // running battle.
        battle.Runner.OperationProcessor.AddActiveAbility(caster.Entity, type, new(1));

        var playbook = battle.Runner.PlaybookDatabase.LoadPlaybook(type, fallbackToDefault: false)!;
        var action = playbook.Evaluate(caster.Entity, caster.Entity.GetUnitPosition(battle.State), null)?.ChooseAction();
        // Gives place and worth as one text, such as "5/4 50", with the worth rounded to four
        // places, as in 0.7222.
        var use = action == null ? "" : $"{action.Content.Target.GetMainTile(battle.State)!.TileToPosition()} {Math.Round((double)action.Utility, 4)}";
        // Any text starts with the empty one, so a kept ability has to be compared exactly.
        // Otherwise the start is enough, which lets a case name the place alone, as "4/5" does.
        // The text found is shown when the check fails.
        Assert.True(expected == "" ? use == "" : use.StartsWith(expected, StringComparison.Ordinal), use);
    }

    /// <summary>Who goes to (2, 2) meets those around it, not those around where it stands.</summary>
    [Theory]
    [InlineData(ActiveAbilityType.GauntletsOfSarmane, "42 24 20", 3)]
    [InlineData(ActiveAbilityType.SpawnSkitterlings, "11 21 31 12 32 13 23 33", 0)]
    public void LooksAroundWhereItWouldStand(ActiveAbilityType type, string enemies, int expected)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        var caster = battle.Add(Battle.You, 6, 6);
        foreach (var enemy in enemies.Split(' ')) battle.Add(Battle.Foe, enemy[0] - '0', enemy[1] - '0');
        battle.ConfigureAbilities();
        battle.Start();
        battle.Runner.OperationProcessor.AddActiveAbility(caster.Entity, type, new(1));

        var playbook = battle.Runner.PlaybookDatabase.LoadPlaybook(type, fallbackToDefault: false)!;
        // The caster stays at (6, 6) and only the position handed over is (2, 2). A missing use
        // also becomes 0 here, and the cast drops any fraction.
        Assert.Equal(expected, (int)(playbook.Evaluate(caster.Entity, new UnitPosition(battle.Tile(2, 2)), null)?.ChooseAction()?.Utility ?? 0));
    }

    /// <param name="friend">Who else is on the caster's side.</param>
    [Theory]
    [InlineData(null, false)]
    [InlineData(UnitTrait.Summon, false)]
    [InlineData(UnitTrait.Flying, true)]
    public void TheLastOfALineUpDoesNotBecomeASpirit(UnitTrait? friend, bool expected)
    {
        var battle = new Battle();
        // The condition that all main units must be killed is what makes the last of them matter,
        // so it is set before the start.
        battle.Configuration.Victory.VictoryConditions.Add(VictoryConditionType.KillAllEnemyMainUnits, AmountNeeded.One);
        battle.LetComputerPlay(Battle.You);
        var caster = battle.Add(Battle.You, 4, 4);
        battle.Add(Battle.Foe, 4, 5, unit => unit.Health = 1);
        battle.Add(Battle.Foe, 0, 8);
        // Null adds nobody, and the caster is then alone on its side.
        if (friend is { } trait) battle.Add(Battle.You, 0, 0, unit => unit.Traits.Add(trait));
        battle.ConfigureAbilities();
        battle.Start();
        battle.Runner.OperationProcessor.AddActiveAbility(caster.Entity, ActiveAbilityType.ForHonor, new(1));

        var playbook = battle.Runner.PlaybookDatabase.LoadPlaybook(ActiveAbilityType.ForHonor, fallbackToDefault: false)!;
        Assert.Equal(expected, playbook.Evaluate(caster.Entity, caster.Entity.GetUnitPosition(battle.State), null)?.ChooseAction() != null);
    }

    /// <summary>
    /// The cases for SplitInTwo lie on both sides of its limit: after 39 damage it waits, after 40
    /// it may be evaluated. Those for MurderOfCrows only show that it waits while unhurt and not
    /// after 99.
    /// </summary>
    [Theory]
    [InlineData(ActiveAbilityType.MurderOfCrows, 0, false)]
    [InlineData(ActiveAbilityType.MurderOfCrows, 99, true)]
    [InlineData(ActiveAbilityType.SplitInTwo, 39, false)]
    [InlineData(ActiveAbilityType.SplitInTwo, 40, true)]
    public void WaitsUntilItIsWounded(ActiveAbilityType type, int damage, bool expected)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        var (caster, enemy) = (battle.Add(Battle.You, 4, 4), battle.Add(Battle.Foe, 4, 5));
        battle.ConfigureAbilities();
        battle.Start();
        battle.Strike(enemy, caster, damage);
        // Only the gate is asked, not Evaluate, so the caster needs neither the ability nor a
        // target.
        Assert.Equal(expected, battle.Runner.PlaybookDatabase.LoadPlaybook(type, fallbackToDefault: false)!.ShouldEvaluate(caster.Entity));
    }
}
