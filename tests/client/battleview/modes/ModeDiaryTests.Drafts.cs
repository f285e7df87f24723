/*
 * Plays battles in which fallen heroes are replaced by drafted newcomers, and checks what the
 * player sees and may do meanwhile. Both tests enter through GoIntoBattle, which opens the game of
 * a made-up player, begins the mode and taps until the match runs. From there they send messages
 * straight to the match runner to make heroes fall. The Survival test writes down what has changed
 * after a step and compares it with the diary, gathering deviations in _faults, while the Waves
 * test asserts on the match state itself. The views lag behind the messages, so waiting comes
 * before looking.
 */
using Engine;
using KalnBattle;

namespace KalnClient.Tests;

public sealed partial class ModeDiaryTests
{
    private const string Draft = "Survival: draft";

    /// <summary>Waves are called early, points are picked up, and others come for the fallen.</summary>
    [Fact]
    public void EachHeroWhoComesLaterIsChosenAsTheLinesSay()
    {
        var view = GoIntoBattle("Survival", "season");
        Settle();
        List<string> known = [];
        foreach (var tap in (string[])["asks", "comes", "has come"])
        {
            // This taps the place on the screen directly and does not wait for the button as Tap
            // does, so the Settle before it must have brought the button up.
            EventRouter.TapAt(SceneObject.FindAll<SurvivalBattleIngameHud>().Single().SkipWaveButton.RectTransform.OnScreen().Center);
            Settle();
            Note($"{Draft}, next wave {tap}");
        }
        // The last one now comes before the round that it was meant for.
        SceneObject.FindAll<WavesProgressHudElement>().Where(it => it is { ActiveAndEnabled: true, OnTappedCallback: not null }).MaxBy(it => it.TurnCounterText.Text)!.HandleOnTapped();
        Settle();
        Note($"{Draft}, last wave told");
        Menus.TooltipManager.HideCurrentTooltips(true);
        foreach (var powerUp in (string[])["powupReinforcement", "powupReinforcement", "powupReinforcementShield"])
        {
            // A hero who has taken a power-up has moved and drops out of this search, so the next
            // round finds another one. Power-ups lie on the board as units too and are left out by
            // the start of their id.
            var hero = view.GameViews.GetAllUnitViews().Last(it => it.IsFriend && !it.UnitId.StartsWith("powup", StringComparison.Ordinal) && !view.Runner.Match.GetState().Get(it.Id)!.DidMove());
            var state = view.Runner.Match.GetState();
            // The nearest free tile in range is taken, so that the path of the move below can be a
            // single step. The power-up has to lie there before the hero sets out.
            var tile = view.GameViews.GetAllTiles().Where(it => !it.HasUnitId() && view.Query.IsInMovementRange(state.Get(hero.Id)!, state.Get(it.Id)!)).MinBy(it => Vector3.Distance(it.Position, hero.Position))!.LogicalPosition;
            view.Runner.Apply(new AddUnitMessage(powerUp, state.GetPlayer(TeamId.Team2_DefaultEnemy)!.GetComponent<PlayerComponent>().PlayerId, tile.Column, tile.Row));
            view.Runner.Apply(new MoveUnitMessage(hero.Id, [new(tile.Column, tile.Row)], skipFlags: false));
            Settle();
            Note($"{Draft}, {hero.UnitId} takes {powerUp}");
        }
        foreach (var fallen in (string[])["first", "second", "third"])
        {
            var (hero, enemy) = (view.GameViews.GetAllUnitViews().First(it => it.IsFriend && it.Health > 0), view.GameViews.GetAllUnitViews().First(it => !it.IsFriend));
            // Enemies stand wherever somebody could come in.
            if (fallen == "second")
            {
                // The second hero falls while the ways in are blocked. Friends who stand on a
                // spawn point are flown elsewhere first, and then enemies are put on the empty
                // ones, so that the points the friends have left are filled as well.
                var (state, ways) = (view.Runner.Match.GetState(), view.Query.GetSpawnPointCoordinatedForHumanPlayer());
                var elsewhere = view.GameViews.GetAllTiles().Where(it => !it.HasUnitId() && !ways.Contains(it.LogicalPosition) && state.Get(it.Id).IsWalkable()).ToList();
                // Zip gives each friend a tile of its own and stops at the shorter list. The pairs
                // are listed before the first move, because the moves change the positions that
                // the query reads.
                foreach (var (friend, tile) in view.GameViews.GetAllUnitViews().Where(it => it.IsFriend && it.Health > 0 && ways.Contains(it.MainTile!.LogicalPosition)).Zip(elsewhere).ToList())
                    view.Runner.Apply(new CheatMoveUnitMessage(friend.Id, [new(tile.LogicalPosition.Column, tile.LogicalPosition.Row)], fly: true));
                Settle();
                var rival = state.GetPlayer(TeamId.Team2_DefaultEnemy)!.GetComponent<PlayerComponent>().PlayerId;
                foreach (var at in ways.Where(it => view.GameViews.GetAllUnitViews().All(unit => unit.MainTile?.LogicalPosition != it)))
                    view.Runner.Apply(new AddUnitMessage(enemy.UnitId, rival, at.Column, at.Row));
                Settle();
            }
            view.Runner.Apply(new AbilityDamageMessage { CasterId = enemy.Id, TargetId = hero.Id, Damage = 50000, Hits = 1, DamageProfile = DamageProfileType.Physical });
            Choose($"{fallen} fallen");
        }
        Touch(view.GameViews.GetAllUnitViews().Last(it => it is { IsFriend: true, Shield: > 0 }).Position);
        Note($"{Draft}, newcomer");
        TapSigns<KalnUnitInfoBarHud>($"{Draft}, newcomer");
        // A developer's way to bring back whoever has fallen.
        view.Runner.Apply(new CheatReinforcementMessage());
        Choose("brought back");
        Assert.True(_faults.Count == 0, string.Join('\n', _faults));

        void Choose(string when)
        {
            Settle();
            Note($"{Draft}, {when}");
            TapSigns<UnitDraftingHud>($"{Draft}, {when}");
            // A draft need not offer all of these, so a button that is not found is passed over,
            // where Tap would wait and then fail. The number counts the places in this list: the
            // last one is told as "3 ChooseButton" even if Reroll was missing.
            foreach (var (i, button) in ((string[])["Reroll", "ChooseButton", "ChooseButton"]).Index())
            {
                if (Find(button) == null) continue;
                // Of two quick taps the second costs nothing.
                if ((when, button) == ("first fallen", "Reroll")) EventRouter.TapAt(Find(button)!.RectTransform.OnScreen().Center);
                Tap(button);
                Settle();
                Note($"{Draft}, {when}, {i + 1} {button}");
            }
        }

        // Of what was there before nothing is told.
        void Note(string name)
        {
            // A unit is written as id, column/row and health+shield: with 80 health and 20 shield
            // on column 3, row 5 it ends in "3/5 80+20". A move or a blow thus changes its line,
            // and the line is told anew.
            List<string> now = [RunningBattle.LeadsHeroes!() ? "keys lead heroes" : "keys lead to buttons", .. Diary.Read(), .. view.GameViews.GetAllUnitViews().Select(it => $"{it.UnitId} {it.MainTile?.LogicalPosition.Column}/{it.MainTile?.LogicalPosition.Row} {it.Health}+{it.Shield}")];
            if (_diary.FindFault(name, Diary.Except(now, known)) is { } fault) _faults.Add(fault);
            known = now;
        }

        void Settle()
        {
            Pass(8);
            // Waits up to 200 frames until the views have caught up and the human is to play or
            // the battle is over. Running out of frames is no failure here; it shows in the lines
            // that are noted next.
            for (var i = 0; i < Patience && !(view.GameViews.IsUpToDate && (view.IsBattleOver() || view.Query.IsHumanPlaying())); i++) Pass(1);
            Pass(3);
        }
    }

    /// <summary>And those who are left lose no turn by it. Until then nobody goes where the newcomer will stand.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void WhoeverLetsTheComputerPlayStillChoosesWhoComes(bool fallsInOwnTurn)
    {
        var view = GoIntoBattle("Waves", null);
        // The state is fetched once and polled until the end, so the test relies on this object
        // following the match.
        var (state, me) = (view.Runner.Match.GetState(), view.Query.PlayerIdOfHumanOnThisDevice());
        Await(() => view.GameViews.IsUpToDate && view.Query.IsHumanPlaying());
        if (!fallsInOwnTurn)
        {
            view.GameViews.SetAutoPlayEnabled(true);
            // Much shorter steps than those of Pass let the loop stop soon after the turn has
            // changed hands, while the other side is still playing. At most 2000 × 0.02 = 40
            // seconds go by.
            for (var i = 0; i < 2000 && state.GetCurrentPlayerEntityId() == me; i++) _world.Step(0.02f);
        }
        Assert.Equal(fallsInOwnTurn, state.GetCurrentPlayerEntityId() == me);
        var (hero, enemy) = (view.GameViews.GetAllUnitViews().First(it => it.IsFriend && it.Health > 0), view.GameViews.GetAllUnitViews().First(it => !it.IsFriend));
        view.Runner.Apply(new AbilityDamageMessage { CasterId = enemy.Id, TargetId = hero.Id, Damage = 50000, Hits = 1, DamageProfile = DamageProfileType.Physical });
        view.GameViews.SetAutoPlayEnabled(true);
        Await(() => view.GameViews.Hud.Drafting);
        var (drafting, turn) = (state.Get(me)!.GetComponent<DraftingComponent>(), GetTurn());
        var kept = state.Get(drafting.PendingDraftingTileId)!;
        // The tile kept for the newcomer must be out of reach for the player's living units, or
        // the computer could walk one onto it while the choice is open.
        Assert.DoesNotContain(state.GetPool(EntityPool.AliveUnits).Where(it => it.GetCurrentOwnerEntityId() == me), it => view.Query.GetMovableTilesFor(it, ignoreFlags: true).Contains(kept) || view.Query.IsInMovementRange(it, kept));
        Pass(60);
        // After 60 frames with the computer in charge the draft must still be open, in the
        // player's turn and with the same turn count. That holds for a fall in the enemy's turn
        // too.
        Assert.Equal((true, me, turn), (view.GameViews.Hud.Drafting, state.GetCurrentPlayerEntityId(), GetTurn()));
        Tap("ChooseButton");
        // The wait ends when the turn is over or when one of the player's units has moved. The
        // assertion after it tells the two apart: a turn that ended without a move fails.
        Await(() => state.GetCurrentPlayerEntityId() != me || state.GetPool(EntityPool.AliveUnits).Any(it => it.GetCurrentOwnerEntityId() == me && it.DidMove()));
        Assert.Contains(state.GetPool(EntityPool.AliveUnits), it => it.GetCurrentOwnerEntityId() == me && it.DidMove());
        // The heroes are still the computer's.
        Assert.False(SceneObject.FindAll<EndTurnButton>().Single().IsVisible);

        int GetTurn() => state.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(me);
    }

    private KalnMainView GoIntoBattle(string mode, string? liveEvent)
    {
        // Open creates the player, so it must come before Refill, and the tokens have to be there
        // before Begin spends them.
        Open(mode, liveEvent);
        Refill(mode);
        Begin(mode);
        // With a place left free it takes a second tap.
        for (var i = 0; i < 2 && (i == 0 || Find(_start) != null); i++) Tap(_start);
        var view = SceneObject.FindAll<KalnMainView>()[0];
        Await(() => view.Runner.Match.GetState().IsMatchRunning() && Find("Pause") != null);
        return view;
    }
}
