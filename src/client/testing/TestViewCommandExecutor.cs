/*
 * Answers the game's navigation commands without opening a screen, so that code under test can run
 * on past them. Create wraps a function that receives each command as its name and arguments; a
 * scene's own function is asked first, and Answer supplies the rest. Answer picks its case by
 * command name and either calls the callback found among the arguments or returns a fixed result.
 * It keeps no state between calls.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>Stands in for all ways through the game: nothing opens, and whoever waits for the end of something is told that it is over.</summary>
public static class TestViewCommandExecutor
{
    /// <summary>
    /// Both bounds are inclusive and count UTF-16 units: names of 3 and 10 pass, 2 and 11 do not.
    /// </summary>
    private const int ShortestName = 3, LongestName = 10, MessageId = 1;

    /// <param name="answer">Comes first, as in <see cref="Answers"/>.</param>
    public static IViewCommandExecutor Create(Func<string, object[], object?>? answer = null) =>
        Answers.Create<IViewCommandExecutor>((question, arguments) => answer?.Invoke(question, arguments) ?? Answer(question, arguments));

    /// <summary>
    /// Also runs when the scene's function returns null, so a scene that handles a command but
    /// returns null still gets the default effect, including its callback.
    /// </summary>
    private static object? Answer(string question, object?[] arguments)
    {
        switch (question)
        {
            // These commands differ in where their callback stands, so the first parameterless
            // Action is taken by type; an Action with parameters does not match, and without a
            // match nothing is called.
            case nameof(IViewCommandExecutor.ShowIfNeededUnlockedUnitScreen) or nameof(IViewCommandExecutor.ShowAdditionalUnlockSequencesIfNeeded) or nameof(IViewCommandExecutor.ShowUnlockUnitScreen)
                or nameof(IViewCommandExecutor.FinishBattlePass) or nameof(IViewCommandExecutor.ShowHonorYourHeroesPopupIfNecessary)
                or nameof(IViewCommandExecutor.ClaimHeroReleaseEventMilestoneReward) or nameof(IViewCommandExecutor.ClaimLegendaryEventTierReward)
                or nameof(IViewCommandExecutor.KickGuildMember) or nameof(IViewCommandExecutor.PromoteGuildMember) or nameof(IViewCommandExecutor.DemoteGuildMember)
                or nameof(IViewCommandExecutor.ShowRefillLinearHeroEventTokensWithGemsConfirmationPopup):
                arguments.OfType<Action>().FirstOrDefault()?.Invoke();
                return null;
            // Here the callback has parameters and is taken by position; a null error reports
            // success.
            case nameof(IViewCommandExecutor.SendGuildChatMessage):
                (arguments[1] as Action<long?, Error?>)?.Invoke(MessageId, null);
                return null;
            case nameof(IViewCommandExecutor.CreateGuildGiftRequest):
                (arguments[2] as Action<Error?>)?.Invoke(null);
                return null;
            case nameof(IViewCommandExecutor.DonateToGuildGiftRequest):
                (arguments[1] as Action<Error?, ManualResourceAnimationTrigger?>)?.Invoke(null, null);
                return null;
            case nameof(IViewCommandExecutor.ShowLiveEventInterstitialPopupIfNecessary) or nameof(IViewCommandExecutor.ShowElderShopUnlockedPopupIfNecessary)
                or nameof(IViewCommandExecutor.ShowTimedRemindersIfNecessary) or nameof(IViewCommandExecutor.AcceptJoinGuildRequestCommand):
                return true;
            case nameof(IViewCommandExecutor.UpdatePlayerName):
                return ((string)arguments[0]!).Length is >= ShortestName and <= LongestName ? ChangePlayerNameResult.OK : ChangePlayerNameResult.LengthOutOfRange;
            case nameof(IViewCommandExecutor.UpgradeItem): return arguments[0];
            // The task is already completed, so awaiting it goes straight on as if the player had
            // accepted.
            case nameof(IViewCommandExecutor.ShowPvpBattlePreviewPopup): return Task.FromResult(PopupResult.Accepted);
            // All ways from a quest to where it can be done
            default: return question.EndsWith("FromQuestQuickLinksPopup", StringComparison.Ordinal) ? true : null;
        }
    }
}
