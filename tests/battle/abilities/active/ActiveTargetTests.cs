/*
 * Checks the targeting rules of active abilities, and whether forecasts of marked ground come
 * true. Targets builds a small battle from a line of words, brings the caster and target into the
 * described state, and compares the rule that BattleQuery reports. The aimed shot is followed over
 * two rounds, with the caster queried before and after aiming. The last test predicts an ability
 * first, then really uses it, and compares the tiles that gained effects with the predicted ones.
 */
namespace KalnBattle.Tests;

/// <summary>Who can be the target of an active ability, and who can use it.</summary>
public class ActiveTargetTests : AbilityBench
{
    /// <summary>
    /// One set of numbers serves all the abilities configured with it, so a case differs only by
    /// ability and scene. With range 3, a target at 4/6 is exactly at the limit for a caster at
    /// 4/3, while 8/8 is beyond it.
    /// </summary>
    private const string Anything = "range 3, range_2 1, unitId Rat, nrOfTargets 1, extraMovement 1, hpToHeal 1";

    /// <param name="scene">What the target is or has, and what the caster did before.</param>
    /// <param name="reason">None when it is valid.</param>
    [Theory]
    [InlineData(ActiveAbilityType.AdaptiveStrategy, "friend", TargetingRule.AddCasterIfAtLeastOneTarget)] // a hero
    [InlineData(ActiveAbilityType.CombatRestoratives, "friend", TargetingRule.AddCasterIfAtLeastOneTarget)]
    [InlineData(ActiveAbilityType.CombatRestoratives, "friend wounded", TargetingRule.None)]
    [InlineData(ActiveAbilityType.ShroudPsalm, "friend", TargetingRule.None)]
    [InlineData(ActiveAbilityType.ShroudPsalm, "", TargetingRule.CasterMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.ScytheOfDust, "", TargetingRule.None)]
    [InlineData(ActiveAbilityType.ScytheOfDust, "far", TargetingRule.AddCasterIfAtLeastOneTarget)]
    [InlineData(ActiveAbilityType.BlackRage, "far", TargetingRule.None)]
    [InlineData(ActiveAbilityType.BlackRage, "corner", TargetingRule.TargetIsInRange)]
    [InlineData(ActiveAbilityType.HeroicFusillade, "far", TargetingRule.None)]
    [InlineData(ActiveAbilityType.HeroicFusillade, "corner", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.HolyDuel, "Object", TargetingRule.TargetIsNotAnObject)]
    [InlineData(ActiveAbilityType.InspiredToGreatness, "friend", TargetingRule.ValidRequest)]
    [InlineData(ActiveAbilityType.InspiredToGreatness, "friend wounded", TargetingRule.None)]
    [InlineData(ActiveAbilityType.InspiredToGreatness, "friend wounded Boss", TargetingRule.ValidRequest)]
    [InlineData(ActiveAbilityType.MindControl, "", TargetingRule.None)]
    [InlineData(ActiveAbilityType.MindControl, "far", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.RammingSpeed, "far", TargetingRule.None)]
    [InlineData(ActiveAbilityType.RammingSpeed, "far moved", TargetingRule.CasterHasNotMoved)]
    [InlineData(ActiveAbilityType.RammingSpeed, "moved", TargetingRule.None)]
    [InlineData(ActiveAbilityType.Reveal, "far", TargetingRule.TargetMatchesDynamicRule)]
    [InlineData(ActiveAbilityType.SkyStrike, "corner", TargetingRule.None)]
    [InlineData(ActiveAbilityType.SkyStrike, "corner moved", TargetingRule.CasterHasNotMoved)]
    [InlineData(ActiveAbilityType.Heal_TwistedScience, "friend", TargetingRule.None)]
    [InlineData(ActiveAbilityType.Heal_TwistedScience, "friend Mechanical", TargetingRule.TargetIsHealable)]
    [InlineData(ActiveAbilityType.Repair_GalvanicField, "friend Mechanical", TargetingRule.TargetIsRepairable)]
    [InlineData(ActiveAbilityType.Repair_GalvanicField, "friend Mechanical attacked", TargetingRule.None)]
    [InlineData(ActiveAbilityType.Repair_GalvanicField, "friend attacked", TargetingRule.ValidRequest)]
    public void Targets(ActiveAbilityType ability, string scene, TargetingRule reason)
    {
        Configure(ability, Anything);
        Configure(TriggeredAbilityType.TwistedScience, "hp 1, extraDmg 1");
        // An empty scene splits into one empty string, which matches none of the words below and
        // parses to no trait. The case then has an unhurt enemy next to a caster who has not
        // moved.
        var words = scene.Split(' ');
        var isFriend = words.Contains("friend");
        var unit = Battle.Add(Battle.You, 4, 3, With(ability));
        // "corner" is looked at before "far" and wins if both are given. Without either, the
        // target stands at 4/4, directly next to the caster.
        var (column, row) = words.Contains("corner") ? (8, 8) : (4, words.Contains("far") ? 6 : 4);
        // Words are parsed with their case, so "Boss" or "Mechanical" become traits while scene
        // words in lower case are passed over. TryParse filters first because Enum.Parse would
        // throw on them.
        var target = Battle.Add(isFriend ? Battle.You : Battle.Foe, column, row, piece =>
            piece.Traits.AddRange(words.Where(word => Enum.TryParse<UnitTrait>(word, out _)).Select(Enum.Parse<UnitTrait>)));
        // With "attacked" this enemy stands at 4/5, next to the target at 4/4. Otherwise it waits
        // at 0/8, and is still the one who strikes when the target has to be wounded.
        var attacker = Battle.Add(Battle.Foe, words.Contains("attacked") ? 4 : 0, words.Contains("attacked") ? 5 : 8);
        Battle.Start();
        if (words.Contains("moved"))
        {
            // Going away and coming back leaves the distances as they were, so a different answer
            // can only come from the caster having moved.
            Battle.Move(unit, 4, 2);
            Battle.Move(unit, 4, 3);
        }
        if (words.Contains("wounded")) Battle.Strike(attacker, target, 10);
        var query = Battle.Runner.BattleQuery;
        // A self-cast ability is aimed at the caster. The target then matters only as somebody
        // standing nearby, which is why "friend" changes the result for ShroudPsalm.
        var aimedAt = query.GetAbilityTargetingOptions(ability).IsSelfCasting ? unit : target;
        Assert.Equal(reason, query.GetInvalidTargetReason(unit.Entity, unit.Entity.GetTiles(Battle.State), aimedAt.Entity, ability).Type);
    }

    [Fact]
    public void AShotMustBeAimed()
    {
        Configure(ActiveAbilityType.PrecisionShot, "dmg 20 30, nrOfHits 1, damageProfile Physical");
        var unit = Battle.Add(Battle.You, 4, 4, unit =>
        {
            unit.ActiveAbilities.Add(ActiveAbilityType.PrecisionShot);
            unit.Weapons[0].Range = 4;
            unit.Traits.Add(UnitTrait.Ranged);
        });
        var enemy = Battle.Add(Battle.Foe, 4, 7);
        Battle.Start();
        // Both halves of the shot are asked together, so that exactly one of them is open at a
        // time: aiming now, attacking after the round has ended.
        Assert.Equal((true, false), (CanUse(ActiveAbilityType.PrecisionShot_Aim), CanUse(ActiveAbilityType.PrecisionShot_Attack)));
        Battle.Use(unit, ActiveAbilityType.PrecisionShot_Aim, unit);
        Battle.EndRound();
        Assert.Equal((false, true), (CanUse(ActiveAbilityType.PrecisionShot_Aim), CanUse(ActiveAbilityType.PrecisionShot_Attack)));
        Battle.Use(unit, ActiveAbilityType.PrecisionShot_Attack, enemy);
        // One hit at the first level takes the first of the two values, 20, from 100 health.
        Assert.Equal(80, enemy.Health);

        bool CanUse(ActiveAbilityType ability) =>
            Battle.Runner.BattleQuery.GetInvalidCasterReason(unit.Entity, unit.Entity.GetMainTile(Battle.State), ability).IsValid();
    }

    [Theory]
    [InlineData(ActiveAbilityType.BrunhalRocketLauncher)]
    [InlineData(ActiveAbilityType.MacroPlasmaIncinerator)]
    [InlineData(ActiveAbilityType.ValkyrieStrike)]
    public void TilesAreMarkedAsForetold(ActiveAbilityType ability)
    {
        Configure(ability, Anything);
        var unit = Battle.Add(Battle.You, 0, 0, With(ability));
        Battle.Add(Battle.Foe, 8, 8);
        Battle.Start();
        var forecast = new BattleForecast(Battle.Runner);
        forecast.Predict(unit.Entity, null, Battle.Tile(5, 5), ability);
        // Taken after the prediction on purpose: marks that Predict left in the real state would
        // count as old, drop out of the difference below and make the comparison fail.
        var before = GetMarked();
        Battle.Use(unit, ability, Battle.Tile(5, 5));
        // Without this check, a forecast of nothing and an ability that marks nothing would agree,
        // and the test would pass.
        Assert.NotEmpty(Battle.Tile(5, 5).GetComponent<EffectsOwnedComponent>().ActiveEffectIds);
        // Except keeps the order of the sorted ids, so only the forecast still has to be sorted.
        Assert.Equal(GetMarked().Except(before), forecast.Ground.Order());

        List<EntityId> GetMarked() =>
            [.. Battle.State.GetPool(EntityPool.Tiles).Where(tile => tile.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.Count > 0).Select(tile => tile.Id).Order()];
    }
}
