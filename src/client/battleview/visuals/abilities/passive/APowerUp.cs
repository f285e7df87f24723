using System.Collections;

namespace KalnClient;

/// <summary>An item on the board that a unit gets by stepping on it.</summary>
public abstract class APowerUpVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => true;
    protected virtual IEnumerator ExecutePowerUpSpecificVisuals() { yield break; }

    protected override IEnumerator Show()
    {
        yield return ExecutePowerUpSpecificVisuals();
        AddShield();
        yield return Bless();
    }
}
