/*
 * The cast itself strikes nobody. It joins three effects in one Execute call: Lumivex on the
 * target until the end of the current player's next turn, a bond from the target to the caster,
 * and an aiming bond that names them both.
 */
namespace KalnBattle;

/// <summary>Aims at an enemy, which can't hide from the caster any more.</summary>
public sealed class SeekerMissileFrequencyLockAbility() : AActiveAbility(TargetingOptions.DefaultAbilityDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.Lumivex, DSL.Target, DSL.TurnsUntilEndOfCurrentPlayersNextTurn())
        & AddBondToCaster(EffectType.SeekerMissileFrequencyLock_Target, DSL.Target)
        & DSL.AddBondEffect(EffectType.SeekerMissileFrequencyLock_Aiming, AbilityStateReference, DSL.Caster, DSL.Caster, DSL.Target),
        entities);
}
