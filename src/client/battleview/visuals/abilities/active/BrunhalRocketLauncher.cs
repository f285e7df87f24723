using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The rockets that were called a turn ago, two at a time.</summary>
[Shows(TriggeredAbilityType.BrunhalRocketLauncher_Attack)]
public sealed class BrunhalRocketLauncher_AttackVisuals : DelayedAbilityVisuals
{
    protected override IEnumerator Show() => Salvo(inPairs: true);
}

[Shows(ActiveAbilityType.BrunhalRocketLauncher)]
public sealed class BrunhalRocketLauncherVisuals : PreparingVisuals;
