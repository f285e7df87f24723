using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Straight through all who stand on the way.</summary>
[Shows(TriggeredAbilityType.HereWeCome_Attack)]
public sealed class HereWeCome_AttackVisuals : DelayedAbilityVisuals
{
    protected override bool RunsFirst => true;
    protected override string Pose => "ChargeIdle";
    protected override IEnumerator Show() => Pass(tramples: true);
}

/// <summary>The way that the charge will take.</summary>
[Shows(ActiveAbilityType.HereWeCome)]
public sealed class HereWeComeVisuals : AimAbilityVisuals;
