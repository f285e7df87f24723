/*
 * Runs a friendly match from the opponent's profile to the final report.
 * GenerateFriendlyMatchConfig fetches the profile and lets CreateConfig turn it into board, spawn
 * points and lineup; LoadFriendlyBattle supplies battle data with a new id; CompleteFriendlyBattle
 * reports the outcome and then updates units and lineup locally. Nothing is remembered here
 * between these calls, so the caller passes the opponent's id again at the end.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <inheritdoc/>
public sealed class FriendlyMatchProgression(
    IUnitProgression unitProgression, IGameEventService gameEventService, IPlayerEventService playerEventService, IQuestEvents questEvents,
    ITrackerProgression trackerProgression, IRandomGenerator random) : IFriendlyMatchProgression
{
    public TempBattleData LoadFriendlyBattle()
    {
        TempBattleData battleData = new();
        battleData.GenerateNewBattleId();
        return battleData;
    }

    public void GenerateFriendlyMatchConfig(string userId, Action<FriendlyMatchConfig> onSuccess, Action onError) =>
        playerEventService.GetPlayerProfile(userId, (answer, error) =>
        {
            // A profile without match info counts as a failure too, so an answer leads to onError
            // or onSuccess, not both.
            if (error != null || answer?.friendlyMatchInfo == null)
            {
                onError();
                return;
            }
            // Set before CreateConfig, which copies the id from the profile into the opponent.
            answer.userId = userId;
            onSuccess(CreateConfig(answer, answer.friendlyMatchInfo));
        });

    public void CompleteFriendlyBattle(BattleEnd end, BattleOutcome battleOutcome, string opponentId)
    {
        gameEventService.CompleteFriendlyLocation(end.TakeReport(questEvents, trackerProgression, random.GetSeed()), (int)battleOutcome, opponentId);
        foreach (var (unitId, xp) in end.Xp) unitProgression.GrantXpLocally(unitId, xp);
        // The keys of the XP table become the next lineup, so a unit without an entry there is
        // left out.
        unitProgression.SetBattleLineupLocally(UnitsDto.FRIENDLY_MATCH_LINEUP_KEY, [.. end.Xp.Keys]);
    }

    private static FriendlyMatchConfig CreateConfig(PlayerInfoResponseDto profile, FriendlyMatchInfoDto match)
    {
        HeroInfoDto? hero = profile.heroInfo;
        PvpOpponentProgressionData opponent = PvpServerResponseTranslator.GetPvpOpponent(new()
        {
            avatar = hero?.player?.profile?.avatar?.AvatarId, avatarFrameId = hero?.player?.profile?.avatar?.FrameId, units = hero?.units, items = hero?.items,
            displayName = hero?.player?.name, userId = profile.userId,
        });
        return new()
        {
            boardId = match.mapId ?? "", spawnPointsSet = match.spawnPointSetId, lineup = [.. opponent.publicProfileLineup], opponentProgressionData = opponent,
        };
    }
}
