/*
 * Calls AddShield first and then returns the inherited Show, so the shield precedes the base
 * visuals.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

[Shows(TriggeredAbilityType.EnvReinforcementShield)]
public sealed class EnvReinforcementShieldVisuals : StyledPassiveVisuals
{
    protected override IEnumerator Show()
    {
        AddShield();
        return base.Show();
    }
}
