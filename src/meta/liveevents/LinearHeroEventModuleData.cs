/*
 * Saves what the player has reached in the event; highestClaimedMilestone is a zero-based index
 * and stays null until a first claim.
 */
namespace KalnMeta;

public class LinearHeroEventModuleData : LiveEventProgressionDataModule
{
    public class Encounter
    {
        public int CurrentHighScore;
        public int Stars;
    }

    /// <summary>The best results.</summary>
    public Dictionary<LinearHeroEventEncounterId, Encounter> encounters = [];
    /// <summary>The battle tokens.</summary>
    public EnergyPlayerStateDto? stamina;
    public int? highestClaimedMilestone;
}
