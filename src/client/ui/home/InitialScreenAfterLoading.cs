namespace KalnClient;

/// <summary>The page that opens with the menus, after the start or a battle.</summary>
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
