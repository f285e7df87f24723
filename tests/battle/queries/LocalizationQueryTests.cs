/*
 * Checks how LocalizationQuery puts together the numbers for the texts of abilities and effects,
 * and when it answers null. Fakes stand in for the ability and effect databases, while the unit
 * and its effects are real entities on the board. Each source gives extraDmg a different value, so
 * the result shows whose answer was kept.
 */
namespace KalnBattle.Tests;

public class LocalizationQueryTests
{
    private readonly TestBoard _board = new();

    [Fact]
    public void LaterAnswersReplaceEarlierOnes()
    {
        var unit = _board.AddUnit(_board.AddPlayer(TeamId.Team1_Default), _board.Tile(0, 0));
        unit.GetComponent<ActiveAbilityComponent>().Add(ActiveAbilityType.Klunkbomb, new(3));
        // Of the two Fire effects the second is inactive. The fake effect answers 2 for this one
        // and 0 for any other, so a 0 would mean that the wrong effect was asked.
        var own = _board.AddEffect(EffectType.Fire, unit, unit);
        _board.AddEffect(EffectType.Fire, unit).GetComponent<EffectComponent>().IsActive = false;

        static Dictionary<AbilityParam, int> Data(params (AbilityParam Key, int Value)[] pairs) => pairs.ToDictionary(pair => pair.Key, pair => pair.Value);
        var ability = Fake.Of<IActiveAbility>(out var abilityAnswers);
        abilityAnswers["GetLocalizationData"] = arguments =>
            Data((AbilityVariableType.extraDmg, 1), (AbilityVariableType.maxSummons, ((AbilityState)arguments[0]!).Level.GetValue()));
        var effect = Fake.Of<IEffect>(out var effectAnswers);
        effectAnswers["get_SourceAbility"] = _ => (AbilityOrEffect)ActiveAbilityType.Klunkbomb;
        effectAnswers["GetLocalizationData"] = arguments => Data((AbilityVariableType.extraDmg, ((AbilityEntities)arguments[1]!).Effect == own ? 2 : 0));
        var abilities = Fake.Of<IAbilitiesDatabase>(out var database);
        // Hands out the same ability for whatever type is asked, so the null for HammerOfWrath
        // below comes from the unit not having it and not from the database.
        database["GetActive"] = _ => ability;
        var effects = Fake.Of<IEffectsDatabase>(out var effectsDatabase);
        effectsDatabase["GetEffect"] = _ => effect;
        var query = new LocalizationQuery(abilities, Fake.Of<IBattleQuery>(out var battle), new EffectsQuery(_board.State, effects), _board.State);
        // Level 1 here differs from the unit's own level 3, so maxSummons being 3 shows that the
        // level was read from the unit.
        battle["GetAbilityState"] = _ => new AbilityState(1);

        // The ability says 1 for extraDmg and the effect that stems from it says 2. The effect's
        // answer replaces the ability's, while maxSummons, which the effect does not mention,
        // stays.
        Assert.Equal(Data((AbilityVariableType.extraDmg, 2), (AbilityVariableType.maxSummons, 3)), query.GetActiveAbilityLocalizationData(unit.Id, ActiveAbilityType.Klunkbomb));
        Assert.Equal(Data((AbilityVariableType.extraDmg, 2)), query.GetEffectLocalizationData(unit.Id, EffectType.Fire));
        Assert.Null(query.GetActiveAbilityLocalizationData(unit.Id, ActiveAbilityType.HammerOfWrath));
        Assert.Null(query.GetPassiveAbilityLocalizationData(unit.Id, TriggeredAbilityType.Ambush));
        Assert.Null(query.GetEffectLocalizationData(unit.Id, EffectType.Trench));
        Assert.Null(query.GetActiveAbilityLocalizationData((EntityId)999, ActiveAbilityType.Klunkbomb));
    }
}
