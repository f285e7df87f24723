#nullable disable annotations // units, tiles and messages may be missing
using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Messages over the board.</summary>
    public sealed class FlyoutActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void ResurrectPoint(Vector3 position) { }
        public void ResurrectPointToReinforcement(Vector3 position) { }
    }
}
