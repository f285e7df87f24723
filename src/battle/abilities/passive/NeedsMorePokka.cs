namespace KalnBattle;

/// <summary>Shoots at all units on the marked tiles. The number of hits differs for adjacent units, and for friends of the owner's faction.</summary>
public sealed class NeedsMorePokka_AttackAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => StrikeMarked(
        EffectType.NeedsMorePokka_PendingTarget, DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.NeedsMorePokka_PendingTarget]),
        tiles => DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Units(tiles, unique: true), MinMaxDamage(abilityState), DSL.Direct(GetDamageProfile()), Hits, ActiveAbilityType.NeedsMorePokka));

    private IAmountFormula Hits
    {
        get
        {
            var hits = DSL.Sum(
                Constant(Const.nrOfHits), DSL.ConditionalAmount(DSL.IsAdjacent(DSL.ActiveTarget, DSL.Caster), Constant(Const.nrOfHits_2)));
            return DSL.ConditionalAmount(
                DSL.AreFriends(DSL.Caster, DSL.ActiveTarget) & DSL.IsSameFaction(DSL.Caster, DSL.ActiveTarget),
                DSL.ReducedAmount(hits, Constant(Const.hitsReductionPct), RoundingRule.Floor), hits);
        }
    }
}
