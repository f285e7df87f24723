/*
 * Plays the blow first, then the stone figure on the caster and the blessing.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The attacker turns to stone with his hit.</summary>
[Shows(ActiveAbilityType.RockForm)]
public sealed class RockformVisuals : StyledAbilityVisuals
{
    protected override void Animate()
    {
        base.Animate();
        // The caster's stat changes start with the animation and don't wait for Show.
        ExecuteChangeStatMessages(Caster.EntityId);
    }

    protected override IEnumerator Show()
    {
        yield return Blow(Gesture.Fall);
        this.ShowThingAt(Caster, "stoneman", Element);
        yield return Bless();
    }
}
