/*
 * Opens a list of menu pages in chosen states and checks that TutorialElements.Find returns
 * something for the tutorial types listed with each. Pages supplies the page, the state and the
 * types, and StepsFindWhatTheySpeakOf begins the page, lets it settle and looks the types up. The
 * world has to exist before a page begins, and is disposed of after the test.
 */
using Engine;

namespace KalnClient.Tests;

public sealed class TutorialElementsTests : IDisposable
{
    private readonly World _world = new(new(1600, 900));

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// A type stands beside the state in which its element must be on screen, so HeroDetailsPage
    /// has four rows: the plus button for books is looked for in Books, the upgrade button in
    /// Ability. A new type needs a state that really shows it.
    /// </summary>
    public static TheoryData<MenuPage, string, TutorialType[]> Pages => new()
    {
        { new KalnHomePage(), "Rich", [TutorialType.QuestButton, TutorialType.BattlePassButton, TutorialType.InventoryButton, TutorialType.PowerLevelButton] },
        { new QuestsPage(), QuestsPage.Done, [TutorialType.ClaimQuestButton, TutorialType.QuestOnTopOfTheList] },
        { new BattleStartPage(), BattleStartPage.Raidable,
            [TutorialType.BppRaidBattleButton, TutorialType.BppInfoButton, TutorialType.BppBackButton, TutorialType.BppCenterOfEnemiesGrid, TutorialType.BppCenterOfRewards] },
        { new CampaignScreenPage(), CampaignScreenPage.Midway, [TutorialType.CampaignLevelButton, TutorialType.CampaignViewPort] },
        { new GameModesPage(), GameModesPage.New, [TutorialType.GameModesCampaignButton] },
        { new HeroCollectionPage(), HeroCollectionPage.Grown, [TutorialType.ElderShopButton, TutorialType.CollectionHeroPotraitButton] },
        { new HeroDetailsPage(), HeroDetailsPage.Ready, [TutorialType.HdsActiveAbilityButton, TutorialType.HdsPassiveAbilityButton, TutorialType.HdsEvolvePromoteButton] },
        { new HeroDetailsPage(), HeroDetailsPage.Books, [TutorialType.XpBookPlusButton] },
        { new HeroDetailsPage(), HeroDetailsPage.Ability, [TutorialType.UpgradeAbilityButton] },
        { new HeroDetailsPage(), HeroDetailsPage.Machine, [TutorialType.PrimaryCostButton] },
        { new CelebrationsPage(), CelebrationsPage.PowerLevel, [TutorialType.ClosePowerLevelUpButton] },
        { new PortalPage(), PortalPage.Gate, [TutorialType.SummoningPortalProgressBar] },
        { new PortalPage(), PortalPage.Ask, [TutorialType.SummonMultipleConfirmButton, TutorialType.StarterBoosterWidget] },
        { new PortalPage(), PortalPage.All, [TutorialType.SummonCloseSummaryButton] },
        { new MilestoneEventsPage(), MilestoneEventsPage.Season, [TutorialType.SeasonalEventMissionsTab] },
    };

    /// <summary>A step that speaks of something else is never seen, and nobody notices.</summary>
    [Theory, MemberData(nameof(Pages))]
    public void StepsFindWhatTheySpeakOf(MenuPage page, string state, TutorialType[] types)
    {
        var menus = page.Begin(state);
        // They lie over the way to them.
        if (state == HeroDetailsPage.Books) menus.heroDetails.Get()!.OnCloseXpBooks();
        // The lookup works on what is in the scene now, so the page gets eight seconds to build
        // itself first.
        _world.Wait(8);
        // Assert.All goes through the whole array before it fails, so one run names all the types
        // that are missing on this page.
        Assert.All(types, type => Assert.NotNull(TutorialElements.Find(type, null)));
    }
}
