using KalnBattle;

namespace KalnClient;

/// <summary>Whoever has prepared an attack stands ready until it comes, or cannot come any more.</summary>
[Shows(
    EffectType.PrecisionShot_Aim, EffectType.NeedsMorePokka_PendingAttack, EffectType.HereWeCome_PendingAttack, EffectType.TheLantern_PendingAttack,
    EffectType.TheWailingDoomSweeps_PendingAttack, EffectType.TheWailingDoomStrikes_PendingAttack, EffectType.TheWrathOfUlveshUnleashed_PendingAttack,
    EffectType.OverwhelmingWrath_PendingAttack, EffectType.SolarAtomizer_PendingAttack)]
public sealed class PendingAttackVisuals() : PosingEffectVisuals("")
{
    protected override string Pose => EffectType switch
    {
        EffectType.PrecisionShot_Aim => "Aiming",
        EffectType.TheWailingDoomStrikes_PendingAttack => "Strikes", EffectType.TheWailingDoomSweeps_PendingAttack => "Sweeps", EffectType.TheWrathOfUlveshUnleashed_PendingAttack => "Unleashed",
        EffectType.HereWeCome_PendingAttack or EffectType.SolarAtomizer_PendingAttack => "ChargeIdle", EffectType.OverwhelmingWrath_PendingAttack => "AbilityIdle", _ => "LoadingIdle",
    };
}
