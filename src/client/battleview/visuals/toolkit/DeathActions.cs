/*
 * Starts the death of units, given directly or found through step messages; null units are
 * skipped.
 */
using KalnBattle;

namespace KalnClient;

public sealed partial class AbilityVisualsUtils
{
    /// <summary>Lets units die.</summary>
    public sealed class DeathActions(AbilityVisualsUtilsSharedReferences shared) : AAbilityVisualsUtilsModule(shared)
    {
        public void PlayDead(AUnitView unit) => unit?.PlayDead();
        public void PlayDead(List<AUnitView> units) => units.ForEach(PlayDead);
        /// <summary>
        /// ConvertAll looks up all units before the first one dies.
        /// </summary>
        public void PlayDead(List<StepMessage> messages) => PlayDead(messages.ConvertAll(message => Utils.Board.Units.GetActor(message)!));
    }
}
