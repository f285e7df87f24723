using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Fires the rockets that were prepared in the last turn, in pairs.</summary>
[Shows(TriggeredAbilityType.BrunhalRocketLauncher_Attack)]
public sealed class BrunhalRocketLauncher_AttackVisuals : DelayedAbilityVisuals
{
    protected override IEnumerator Show() => Salvo(inPairs: true);
}

[Shows(ActiveAbilityType.BrunhalRocketLauncher)]
public sealed class BrunhalRocketLauncherVisuals : PreparingVisuals;
