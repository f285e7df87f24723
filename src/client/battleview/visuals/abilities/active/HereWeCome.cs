/*
 * Plays a charge in two classes: HereWeComeVisuals leaves the aiming to its base class, and
 * HereWeCome_AttackVisuals runs Pass while the ChargeMove animator parameter is set.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The charge runs through all units in its way.</summary>
[Shows(TriggeredAbilityType.HereWeCome_Attack)]
public sealed class HereWeCome_AttackVisuals : DelayedAbilityVisuals
{
    private const string Running = "ChargeMove";
    protected override bool RunsFirst => true;
    protected override string Pose => "ChargeIdle";

    protected override IEnumerator Show()
    {
        Caster.SetAnimatorParameter(Running, true);
        // The finally block runs also when Pass throws or the routine is disposed of early, so the
        // parameter does not stay true.
        try
        {
            yield return Pass(tramples: true);
            Utils.Effects.Camera.PlayMinorCameraShake();
        }
        finally
        {
            if (!Caster.IsNullOrDisposed()) Caster.SetAnimatorParameter(Running, false);
        }
    }
}

/// <summary>Marks the way of the coming charge.</summary>
[Shows(ActiveAbilityType.HereWeCome)]
public sealed class HereWeComeVisuals : AimAbilityVisuals;
