using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Starts tutorials outside of battles, if they may start now.</summary>
public interface IMetaGameTutorialStarter : IStartTutorialManager
{
    /// <summary>Sets whether the menus are ready, so that tutorials can start.</summary>
    void SetActive(bool isActive);

    /// <summary>Whether a tutorial is running. One that waits for another page does not count.</summary>
    bool IsAnyTutorialActive();

    /// <summary>Starts the tutorial that is due after a battle or at the start of the game.</summary>
    void TryTriggerPendingTutorials(out bool didForceScreen);

    /// <summary>Starts a tutorial that the player has missed by going from battle to battle. Each is offered only once until the next start of the game, for players who do not want it.</summary>
    /// <returns>Whether one was started.</returns>
    bool TryTriggerMissedTutorial();

    /// <returns>Whether one was started.</returns>
    bool TryTriggerUnfinishedPowerLevelUpTutorials(out bool didForceScreen);

    /// <summary>Whether the running tutorial allows the celebration of a power level.</summary>
    bool ShowPowerLevelSequence();
}

/// <summary>Stands in for the starter until that can be made. No tutorial starts before.</summary>
public sealed class MetaGameTutorialStarterProxy : IMetaGameTutorialStarter
{
    private IMetaGameTutorialStarter? _metaGameTutorialStarterProxy;

    public void SetProxy(IMetaGameTutorialStarter starter) => _metaGameTutorialStarterProxy = starter;
    public void SetActive(bool isActive) => _metaGameTutorialStarterProxy?.SetActive(isActive);
    public bool TryStartTutorial(string tutorialId) => _metaGameTutorialStarterProxy?.TryStartTutorial(tutorialId) == true;
    public bool IsAnyTutorialActive() => _metaGameTutorialStarterProxy?.IsAnyTutorialActive() == true;
    public bool ShowPowerLevelSequence() => _metaGameTutorialStarterProxy?.ShowPowerLevelSequence() == true;
    public bool TryTriggerMissedTutorial() => _metaGameTutorialStarterProxy?.TryTriggerMissedTutorial() == true;

    public void TryTriggerPendingTutorials(out bool didForceScreen)
    {
        didForceScreen = false;
        _metaGameTutorialStarterProxy?.TryTriggerPendingTutorials(out didForceScreen);
    }

    public bool TryTriggerUnfinishedPowerLevelUpTutorials(out bool didForceScreen)
    {
        didForceScreen = false;
        return _metaGameTutorialStarterProxy?.TryTriggerUnfinishedPowerLevelUpTutorials(out didForceScreen) == true;
    }
}

/// <inheritdoc/>
public sealed class MetaGameTutorialStarter(
    TutorialManager _tutorialManager, List<Tutorial> _allTutorials, ICampaignProgression _campaignProgression, MenuSystems _menuSystems, IAchievementProgression _achievementProgression,
    IUnitProgression _unitProgression, IPlayerProgression _playerProgression, ITutorialStatus _tutorialStatus) : IMetaGameTutorialStarter
{
    private const string AfterFirstVictory = "afterFirstVictory";
    private const int AllStars = 3;

    private readonly Dictionary<string, Tutorial> _allTutorialsMap = _allTutorials.ToDictionary(it => it.Name);

    /// <summary>The names of the tutorials that were shown or offered since the start of the game.</summary>
    private readonly HashSet<string> _offered = [];
    private bool _isActive = true;

    public void SetActive(bool isActive) => _isActive = isActive;
    public List<Tutorial> GetAllTutorials() => _allTutorials;
    public bool IsAnyTutorialActive() => _tutorialManager.IsTutorialActive() && !_tutorialManager.IsTutorialAside();
    public bool ShowPowerLevelSequence() => _tutorialManager.ShowPowerLevelSequence();
    public bool TryStartTutorial(string tutorialId) => TryStartTutorial(tutorialId, out _);

    public bool TryStartTutorial(string? tutorialId, out bool didForceScreen)
    {
        didForceScreen = false;
        return !string.IsNullOrEmpty(tutorialId) && _allTutorialsMap.TryGetValue(tutorialId, out var tutorial) && TryStartTutorial(tutorial, out didForceScreen);
    }

    public void TryTriggerPendingTutorials(out bool didForceScreen)
    {
        _tutorialManager.Destroy();
        didForceScreen = false;
        // A player who has chosen a page is not led away from it. The tutorial comes another time.
        if (_menuSystems.visualQuery.HasChosenPlace) return;
        if (!TryTriggerFirstWinTutorialForLastLevelPlayed(out didForceScreen)) TryTriggerUnfinishedPowerLevelUpTutorials(out didForceScreen);
    }

    private bool TryTriggerFirstWinTutorialForLastLevelPlayed(out bool didForceScreen) =>
        TryStartTutorial(_campaignProgression.GetTutorialToTrigger(_campaignProgression.GetLastLocationIndexReached() - 1, AfterFirstVictory), out didForceScreen);

    public bool TryTriggerMissedTutorial()
    {
        if (!_isActive) return false;
        var last = _campaignProgression.GetLastLocationIndexReached() - 1;
        for (var i = 0; i < last; i++)
        {
            if (_allTutorialsMap.GetValueOrDefault(_campaignProgression.GetTutorialToTrigger(i, AfterFirstVictory)) is not { comesBack: false } missed || _offered.Contains(missed.Name)
                || !TryStartTutorial(missed, out _)) continue;
            _offered.Add(missed.Name);
            return true;
        }
        return false;
    }

    public bool TryTriggerUnfinishedPowerLevelUpTutorials(out bool didForceScreen)
    {
        didForceScreen = false;
        var id = _playerProgression.GetTutorialIdOfPowerLevel(_playerProgression.GetClaimedPowerLevel());
        // A tutorial that waits for its page is only removed for one that was not shown yet.
        if (string.IsNullOrEmpty(id) || GetAllTutorials().Find(it => it.id == id) is not { } tutorial || _tutorialStatus.WasTutorialAlreadyShown(tutorial.Name)) return false;
        _tutorialManager.Destroy();
        return TryStartTutorial(tutorial, out didForceScreen);
    }

    private bool TryStartTutorial(Tutorial tutorial, out bool didForceScreen)
    {
        didForceScreen = false;
        // A tutorial without steps would never end, and callers may wait for its end.
        if (_tutorialManager.IsTutorialActive() || tutorial.modals.Count == 0 || _tutorialStatus.WasTutorialAlreadyShown(tutorial.Name)) return false;
        var countsAt = tutorial.reachStepToCountAsSeen;
        if (string.IsNullOrEmpty(countsAt)) _tutorialStatus.MarkTutorialAsShown(tutorial.Name);
        else if (!tutorial.DoesContainStep(countsAt))
        {
            KalnViewLogger.Log(
                $"Tutorial \"{tutorial.Name}\" is supposed to count as seen at \"{countsAt}\", but tutorial doesn't have a step with that name", LogTopic.Tutorial, LogLevel.Error);
            _tutorialStatus.MarkTutorialAsShown(tutorial.Name);
        }
        if (!Prepare(tutorial, out var hasOpenedScreen)) return false;
        _tutorialManager.StartTutorial(tutorial, _campaignProgression.GetLastLocationIndexReached(), out didForceScreen, null, step =>
        {
            // A player who has just left the tutorial is not offered it again.
            _offered.Add(tutorial.Name);
            if (!string.IsNullOrEmpty(countsAt) && step == countsAt && !tutorial.comesBack) _tutorialStatus.MarkTutorialAsShown(tutorial.Name);
        });
        didForceScreen |= hasOpenedScreen;
        return true;
    }

    /// <returns>Whether the tutorial may start.</returns>
    private bool Prepare(Tutorial tutorial, out bool hasOpenedScreen)
    {
        hasOpenedScreen = false;
        var navigation = _menuSystems.navigation;
        switch (tutorial.specialBehaviour)
        {
            case SpecialBehaviour.None: return true;
            case SpecialBehaviour.MinUpgradesUsed: return _unitProgression.GetAmountOfUpgradesApplied() <= tutorial.MinimumAmountOfUpgradesNeeded;
            case SpecialBehaviour.OnlyIfLessThan3Stars: return _campaignProgression.GetStarsOfLocation(_campaignProgression.GetLastLocationIndexReached() - 1) < AllStars;
            case SpecialBehaviour.HasUnappliedUpgrades: return _unitProgression.GetAmountOfUpgradesWhichCanBeAppliedByAnyUnitIgnoringResourceCost() >= tutorial.MinimumAmountOfUpgradesNeeded;
            case SpecialBehaviour.ReachedPowerLevel: return _playerProgression.GetClaimedPowerLevel().GetValue() == tutorial.PowerLevelNeeded;
            case SpecialBehaviour.HasUsedAbilitiesLessThanXTimes:
                return int.TryParse(tutorial.specialBehaviourData, out var times) && _achievementProgression.GetCurrentProgress(AchievementCounterId.abilitiesUsed) < times;
            // The tutorial is about a token, which is also the only way to pay for the first summons. Gems do not count.
            case SpecialBehaviour.HasSummoningToken:
                return _menuSystems.Player.resourceProgression.GetResourceAmount(ResourceType.summoningToken) > 0
                    && _achievementProgression.GetCurrentProgress(AchievementCounterId.summoningTokensSpent) == 0;
            case SpecialBehaviour.ForceCampaignScreen:
                _menuSystems.viewCommandExecutor.ToCampaign(false, CampaignType.Standard);
                return hasOpenedScreen = true;
            case SpecialBehaviour.ForceCampaignScreenButTabUsesGamesModes:
                _menuSystems.viewCommandExecutor.ToCampaign(false, CampaignType.Standard);
                navigation.SaveGameModesAsLastOpenBattleTabScreen();
                return hasOpenedScreen = true;
            case SpecialBehaviour.TappingGameModeButtonOpensSpecificScreen:
                if (tutorial.ScreenToShowWhenTappingGameModeButton == AllowedScreenWhenTappingGameModeButton.GameMode) navigation.SaveGameModesAsLastOpenBattleTabScreen();
                else if (tutorial.ScreenToShowWhenTappingGameModeButton == AllowedScreenWhenTappingGameModeButton.Pvp) navigation.SavePvpAsLastOpenBattleTabScreen();
                else navigation.SaveCampaignAsLastOpenBattleTabScreen();
                return true;
            default:
                Engine.Log.Write(Engine.LogKind.Warning, $"Unhandled special trigger for tutorial in meta: {tutorial.specialBehaviour}");
                return true;
        }
    }
}
