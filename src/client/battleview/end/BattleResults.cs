#nullable disable annotations
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>Results of battles that are played without a player's progress, and their screen.</summary>
public static class BattleResults
{
    /// <summary>Shows how a battle ended that is still on the board.</summary>
    /// <param name="onScreenClosed">Goes on to what comes next. None takes the choice away, as for <paramref name="onRetry"/>.</param>
    public static void Open(KalnMainView battle, BattleEndReason reason, Action onScreenClosed, Action onRetry)
    {
        var menus = Globals.Get().menuSystems;
        var screen = menus.kalnBattleEnd.Get()!;
        var results = GetUnitResults(battle.Runner.Match.GetState(), battle.GameViews.FirstPlayerEntityIdOfHumanOnThisDevice, Globals.Get().unitProgression);
        menus.kalnGameHud.Try(hud => hud.Hide());
        var speed = Clock.Scale;
        Clock.Scale = 1;
        if (reason == BattleEndReason.PlayerWon)
            screen.ShowVictory(GetStars(results.Heroes), false, null, results, null, null, -1, onRetry == null, Leave(onScreenClosed), Leave(onRetry), null, CampaignType.Standard, null, null);
        else screen.ShowDefeat(results, null, null, -1, onRetry == null, Leave(onScreenClosed), Leave(onRetry), null, CampaignType.Standard, null, null);

        Action Leave(Action then) => then == null ? null : () =>
        {
            screen.Hide();
            // Who leaves the battle looks only for what is shown.
            EngineObject.Destroy(screen.SceneObject);
            Clock.Scale = speed;
            then();
        };
    }

    /// <summary>Heroes in the order of the match.</summary>
    public static (List<BattleEndScreen.UnitEndResult> Heroes, BattleEndScreen.UnitEndResult MachineOfWar) GetUnitResults(IMatchState state, EntityId player, IUnitProgression units)
    {
        var all = state.GetAllOriginalUnitsOfPlayer(player, onlyAlive: false).ConvertAll(unit =>
        {
            var isDead = !unit.IsAlive(state);
            return new BattleEndScreen.UnitEndResult
            {
                UnitId = unit.GetUnitId(), UnitEntityId = unit.Id, UnitModel = units.GetUnitOfAnyKind(unit.GetUnitId()), IsDead = isDead,
                MaxHP = unit.GetStat(StatType.Health, StatPart.Maximum), RemainingHP = isDead ? 0 : unit.GetStat(StatType.Health, StatPart.Current),
            };
        });
        return (all.FindAll(result => !result.UnitModel.IsMachineOfWar()), all.Find(result => result.UnitModel.IsMachineOfWar()));
    }

    /// <summary>Each lost hero costs a star, but the last one stays with the winner.</summary>
    public static int GetStars(List<BattleEndScreen.UnitEndResult> heroes) => Math.Max(1, BattleEndScreen.MaxStars - heroes.Count(result => result.IsDead));
}
