/*
 * Keeps one effect on the owner and takes the number for its text from the modifiers effect's own
 * formula instead of repeating it.
 */
namespace KalnBattle;

public sealed class BlessingsOfVarnakAbility() : OwnerEffect(EffectType.BlessingsOfVarnak)
{
    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) => new()
    {
        [new(AbilityLocaParamType.nrOfKillsCurrent)] =
            BlessingsOfVarnak_ModifiersEffect.ScaledReductionBasedOnKilledInMelee(Config, DSL).Calculate(entities),
    };
}
