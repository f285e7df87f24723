/*
 * Gives the owner four effects for one round, then spawns helpers on the preferred free tiles next
 * to it, each of which attacks from where it stands.
 */
namespace KalnBattle;

/// <summary>Keeps overwatch for a round, and spawns units that shoot at once.</summary>
public sealed class EarlyWarningOverrideAbility()
    : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    private readonly UtilityDefinition _placeOfHelpers = new([new UtilityBucket([new(UtilityType.Tile), new(UtilityType.EarlyWarningOverride_SpawnSummon)])]);

    public override bool ActiveAbilityIsUsed(IEntity caster) => false;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The free tiles are sorted by utility and the first nrOfSummons of them are used, so with
        // three units wanted and two free tiles at most two appear.
        var tiles = DSL.SortTilesByUtilityForSummon(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner)), _placeOfHelpers, DSL.Owner);
        Execute(
            AddForOneRound(EffectType.Overwatch_AutoAttack) + AddForOneRound(EffectType.SuppressCloseCombatWeakness)
            + AddForOneRound(EffectType.EarlyWarningOverride_ReactivateOverwatch) + AddForOneRound(EffectType.EarlyWarningOverride_Visual)
            + DSL.Spawn(
                DSL.Owner, DSL.First(tiles, Constant(Const.nrOfSummons)), Config.GetStringConstant(Const.unitId),
                SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget) }),
            entities);
    }

    /// <summary>
    /// Effects last a number of turns, so the round is converted first.
    /// </summary>
    private AbilityBehaviour AddForOneRound(EffectType effect) => DSL.AddEffect(effect, AbilityStateReference, DSL.Owner, DSL.TurnsFromRounds(1));
}
