namespace KalnClient;

/// <summary>What is open when the menus come up, after the start or a battle.</summary>
public enum InitialScreenAfterLoading
{
    Battle = 0,
    Home = 1,
    Quests = 2,
    HeroDetails = 3,
    DeepLinks = 4,
    Guilds = 5,
    MachinesOfWarEvent = 6,
    SeasonalEvent = 7,
    CampaignEvent = 8,
}
