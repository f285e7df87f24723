using KalnCore;

namespace KalnBattle.AI;

/// <summary>Prefers attacks that may kill, because the owner lays eggs into its victims. Machines cannot carry eggs.</summary>
public sealed class BarbedOvipositorPlaybook() : TriggeredAbilityPlaybook<BarbedOvipositorAbility>(TriggeredAbilityType.BarbedOvipositor)
{
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig) =>
        utilityCase.DamagePrediction is { MightBeKill: true } prediction && !utilityCase.Target.HasTrait(UnitTrait.Mechanical)
            ? utilityConfig.Get(prediction.WillBeKill ? "BARBEDOVIPOSITOR_DefinitelyKill" : "BARBEDOVIPOSITOR_PossibleKill")
            : 0;
}
