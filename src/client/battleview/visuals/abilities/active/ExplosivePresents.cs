using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Explosives are thrown at a unit or an object, and hit its neighbours, too.</summary>
[Shows(ActiveAbilityType.ExplosivePresents)]
public sealed class ExplosivePresentsVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Throw(GetInitialTarget());
        yield return Wave();
    }
}
