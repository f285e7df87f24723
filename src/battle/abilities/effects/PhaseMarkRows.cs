/*
 * Registers two marks that share the class UntilOfEndPhaseEffect, so only the effect type tells
 * them apart.
 */
namespace KalnBattle;

internal sealed class PhaseMarkRows : IRegistrationRows
{
    public void AddTo(Registrations registrations)
    {
        registrations.Add(EffectType.HatefulAssault_AlreadyAttacked, () => new UntilOfEndPhaseEffect());
        registrations.Add(EffectType.HypersensoryAbilities_HasBeenAttacked, () => new UntilOfEndPhaseEffect());
    }
}
