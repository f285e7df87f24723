using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>A trumpet announces the end, and death falls from the sky.</summary>
[Shows(ActiveAbilityType.HeraldOfTheApocalypse)]
public sealed class HeraldOfTheApocalypseVisuals : StyledAbilityVisuals
{
    protected override string SoundName => "horn";

    protected override IEnumerator Show()
    {
        ShowAt(Caster, "ring", 2);
        return Blow(Gesture.Fall);
    }
}
