/*
 * Finds the icy tiles around the caster's tile with one selector, which serves the condition, the
 * size of the bonus and the number shown in the text.
 */
namespace KalnBattle;

/// <summary>Gives extra damage for each icy tile around the owner.</summary>
public sealed class LordOfTempests_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.LordOfTempests)
{
    protected override AbilityTrigger ActiveWhen => DSL.AmountIsGreaterThanZero(IceAround);
    /// <summary>
    /// With extraDmg 2 and three icy tiles the bonus is 6.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(DSL.Multiply(Variable(Var.extraDmg), DSL.Count(IceAround)), OwnerAttacks, by: IceAround);

    /// <summary>
    /// The centre is left out, so ice under the caster adds nothing.
    /// </summary>
    private TargetsSelector IceAround => DSL.EntitiesWithEffects(DSL.SurroundingTiles(DSL.CasterTile, includeCenter: false), [EffectType.Ice]);

    protected override Dictionary<AbilityParam, int> GetLocalizationDataInternal(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.nrOfTilesCurrent] = IceAround.Count(entities) };
}
