using KalnMeta;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IVisualQuery visualQuery => field ??= new VisualQuery(this);
}

/// <summary>What commands ask about what is seen.</summary>
public interface IVisualQuery
{
    bool IsBackButtonControlledEntityOnTop(IBackButtonControlled entity);
    bool IsInBattle();
    ScreenType GetCurrentScreen();

    /// <summary>Somebody wants the player back at a place, before anything else is told.</summary>
    bool HasForcedInitialScreenAfterLoading();

    /// <summary>The player comes back to a place that was chosen, before or after a battle.</summary>
    bool HasChosenPlace { get; }

    /// <summary>Uses up what <see cref="OverrideTargetMenuWhenGoingBackToMeta"/> has asked for.</summary>
    /// <param name="parameter">A hero, or links.</param>
    InitialScreenAfterLoading GetInitialScreenAfterLoading(bool inhibitOpeningQuestScreen, out string? parameter);

    /// <summary>The same for those who only want to know.</summary>
    InitialScreenAfterLoading PeekInitialScreenAfterLoading(bool inhibitOpeningQuestScreen);

    /// <summary>Where the player wants to be after the battle that is about to begin. The last one who asks counts.</summary>
    void OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading screenAfterLoading, string? parameter, bool preceedMetaPopups);
    void ClearOverrideTargetMenuWhenGoingBackToMeta();

    /// <summary>Whose page the battle leads back to, if any.</summary>
    string? HeroAfterBattle { get; }
    bool IsScreenAllowedToUnload(GuiId guiId);

    /// <summary>The campaign whose map has yet to show what a battle has changed.</summary>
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
        // The bonus of the day comes first, and leaves the other wish for the next time.
        if (_override is not { } wish || IsBonusWaiting(inhibitOpeningQuestScreen)) return screen;
        (_override, parameter) = (null, wish.Parameter);
        return screen;
    }

    public InitialScreenAfterLoading PeekInitialScreenAfterLoading(bool inhibitOpeningQuestScreen) =>
        IsBonusWaiting(inhibitOpeningQuestScreen) ? InitialScreenAfterLoading.Quests
        : _override?.Screen ?? (FoughtCampaign is { } campaign && !IsJustTaught(campaign) ? InitialScreenAfterLoading.Battle : InitialScreenAfterLoading.Home);

    /// <summary>The first battles lead home, where everything else begins.</summary>
    private static bool IsJustTaught(ICampaignProgression campaign) =>
        campaign.GetLastCampaignBattleData() is { isFirstWin: true } battle && battle.locationIndex < campaign.AMOUNT_OF_TUTORIAL_LEVELS;

    public void OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading screenAfterLoading, string? parameter, bool preceedMetaPopups) =>
        _override = (screenAfterLoading, parameter, preceedMetaPopups);

    public void ClearOverrideTargetMenuWhenGoingBackToMeta() => _override = null;
    public string? HeroAfterBattle => _override is { Screen: InitialScreenAfterLoading.HeroDetails } wish ? wish.Parameter : null;

    /// <summary>For what is counted: the page that a place lies on.</summary>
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
