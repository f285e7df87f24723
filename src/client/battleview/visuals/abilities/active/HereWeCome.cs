using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Straight through all who stand on the way.</summary>
[Shows(TriggeredAbilityType.HereWeCome_Attack)]
public sealed class HereWeCome_AttackVisuals : DelayedAbilityVisuals
{
    private const string Running = "ChargeMove";
    protected override bool RunsFirst => true;
    protected override string Pose => "ChargeIdle";

    protected override IEnumerator Show()
    {
        Caster.SetAnimatorParameter(Running, true);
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

/// <summary>The way that the charge will take.</summary>
[Shows(ActiveAbilityType.HereWeCome)]
public sealed class HereWeComeVisuals : AimAbilityVisuals;
