using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IVisualQuery visualQuery => field ??= new VisualQuery(this);
}

/// <summary>Tells commands which screens are visible, and which one opens after a battle.</summary>
public interface IVisualQuery
{
    bool IsBackButtonControlledEntityOnTop(IBackButtonControlled entity);
    bool IsInBattle();
    ScreenType GetCurrentScreen();

    /// <summary>Whether the page that opens after the battle comes before all popups.</summary>
    bool HasForcedInitialScreenAfterLoading();

    /// <summary>Whether a certain page was chosen to open after loading.</summary>
    bool HasChosenPlace { get; }

    /// <summary>The page to open. The call clears the choice that was made by <see cref="OverrideTargetMenuWhenGoingBackToMeta"/>.</summary>
    /// <param name="parameter">The id of a hero, or links.</param>
    InitialScreenAfterLoading GetInitialScreenAfterLoading(bool inhibitOpeningQuestScreen, out string? parameter);

    /// <summary>The page to open. Unlike <see cref="GetInitialScreenAfterLoading"/>, the call clears no choice.</summary>
    InitialScreenAfterLoading PeekInitialScreenAfterLoading(bool inhibitOpeningQuestScreen);

    /// <summary>Chooses the page that opens after the next battle. The last call decides.</summary>
    void OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading screenAfterLoading, string? parameter, bool preceedMetaPopups);
    void ClearOverrideTargetMenuWhenGoingBackToMeta();

    /// <summary>The hero whose page opens after the battle; null for another page.</summary>
    string? HeroAfterBattle { get; }
    bool IsScreenAllowedToUnload(GuiId guiId);

    /// <summary>The campaign whose map has still to show the changes of a battle; null for none.</summary>
    ICampaignProgression? FoughtCampaign { get; }
}

/// <inheritdoc/>
public sealed class VisualQuery(MenuSystems menus) : IVisualQuery
{
    private (InitialScreenAfterLoading Screen, string? Parameter, bool PrecedesPopups)? _override;

    public bool IsBackButtonControlledEntityOnTop(IBackButtonControlled entity) => menus.BackButtonManager?.IsTopMostElement(entity) != false;
    public bool IsInBattle() => RunningBattle.IsBattleActive;
    public ScreenType GetCurrentScreen() => menus.navigation.GetCurrentScreen();
    public bool HasForcedInitialScreenAfterLoading() => _override?.PrecedesPopups == true;
    public bool HasChosenPlace => _override != null;

    public InitialScreenAfterLoading GetInitialScreenAfterLoading(bool inhibitOpeningQuestScreen, out string? parameter)
    {
        parameter = null;
        var screen = PeekInitialScreenAfterLoading(inhibitOpeningQuestScreen);
        // The daily bonus comes first. The chosen page is then kept for the next time.
        if (_override is not { } wish || IsBonusWaiting(inhibitOpeningQuestScreen)) return screen;
        (_override, parameter) = (null, wish.Parameter);
        return screen;
    }

    public InitialScreenAfterLoading PeekInitialScreenAfterLoading(bool inhibitOpeningQuestScreen) =>
        IsBonusWaiting(inhibitOpeningQuestScreen) ? InitialScreenAfterLoading.Quests
        : _override?.Screen ?? (FoughtCampaign is { } campaign && !IsJustTaught(campaign) ? InitialScreenAfterLoading.Battle : InitialScreenAfterLoading.Home);

    /// <summary>Whether the last battle was one of the first ones, after which the home screen opens instead of the map.</summary>
    private static bool IsJustTaught(ICampaignProgression campaign) =>
        campaign.GetLastCampaignBattleData() is { isFirstWin: true } battle && battle.locationIndex < campaign.AMOUNT_OF_TUTORIAL_LEVELS;

    public void OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading screenAfterLoading, string? parameter, bool preceedMetaPopups) =>
        _override = (screenAfterLoading, parameter, preceedMetaPopups);

    public void ClearOverrideTargetMenuWhenGoingBackToMeta() => _override = null;
    public string? HeroAfterBattle => _override is { Screen: InitialScreenAfterLoading.HeroDetails } wish ? wish.Parameter : null;

    /// <summary>The page to which a place belongs, for tracking.</summary>
    public static ScreenType GetScreenTypeForScreenAfterLoading(InitialScreenAfterLoading screenAfterLoading) => screenAfterLoading switch
    {
        InitialScreenAfterLoading.Battle => ScreenType.BattleCampaign,
        InitialScreenAfterLoading.Quests => ScreenType.Quests,
        InitialScreenAfterLoading.HeroDetails => ScreenType.HeroDetails,
        InitialScreenAfterLoading.Guilds => ScreenType.Guilds,
        _ => ScreenType.Home,
    };

    public bool IsScreenAllowedToUnload(GuiId guiId) => Globals.Get()?.globalValues?.screensAllowedToUnload.Contains((int)guiId) == true;

    public ICampaignProgression? FoughtCampaign => menus.Player.campaignProgressions.IterateOverAllCampaigns().FirstOrDefault(campaign => campaign.GetLastCampaignBattleData() != null);

    private bool IsBonusWaiting(bool inhibitOpeningQuestScreen) =>
        !inhibitOpeningQuestScreen && menus.Player.questProgression is { DidCheckForDailyLoginBonusInThisSession: false } quests && quests.CanDailyLoginBonusBeClaimedToday();
}
