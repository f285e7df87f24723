namespace KalnBattle;

/// <summary>After its first attack in a turn, the owner strikes again: at an adjacent big target if there is one, else at all adjacent enemies.</summary>
public sealed class LegacyOfCombatAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitAbility) & DSL.OwnerIsActor & !DSL.CurrentAbilityIs(TriggeredAbilityType.LegacyOfCombat)
        & DSL.AmountIsEqual(DSL.TimesAttackMadeThisTurn(DSL.Owner), DSL.One);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var enemies = DSL.AdjacentEnemies(DSL.Owner, unique: true);
        var profile = DSL.Direct(GetDamageProfileOrDefault2(DamageProfileType.None));
        var hits = Constant(Const.nrOfHits_2);
        var best = DSL.First(
            DSL.SortTargetsByDamagePredictionSelector(
                DSL.Owner, DSL.Randomize(DSL.UnitsWithTrait(enemies, UnitTrait.BigTarget)), DSL.Direct((AbilityOrEffect)AbilityType),
                MinMaxDamage2(abilityState), hits, profile),
            1);
        return DSL.If(
            best, DSL.AttackWithAttackDamage(DSL.Owner, best, MinMaxDamage2(abilityState), profile, hits, AbilityType),
            DSL.AttackWithAttackDamage(
                DSL.Owner, enemies, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.None), GetHits(), AbilityType));
    }
}
