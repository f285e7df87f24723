/*
 * Runs the loop of title, battle, results and next battle. Fight clears the scene, opens a battle
 * and hands it OnFinished as callback; that books the outcome with the LocalPlayer and opens the
 * results, whose buttons lead back into Fight, by way of new heroes after a win or of AfterDefeat
 * after a loss. The battles and the player are made on first use, so Update does nothing until
 * PLAY is pressed.
 */
using Engine;
using Engine.Views;
using KalnClient;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace Kaln;

/// <summary>From the title into the battles of the campaigns, one after the other. What is won stays won.</summary>
/// <param name="folder">Holds the player's state; without one nothing is kept.</param>
sealed class CampaignGame(string? folder)
{
    ContentBattleSource? _battles;
    LocalPlayer? _player;

    ContentBattleSource Battles => _battles ??= new();
    LocalPlayer Player => _player ??= new(Battles.Content, folder);

    KalnMainView? _battle;

    public void ShowTitle()
    {
        Art.TitleArt.Build();
        Ask("PLAY", () => Fight(Player.NextBattle));
    }

    /// <summary>Once a frame.</summary>
    public void Update() => _player?.Update();

    void Fight(int number)
    {
        // Read before Leave, which destroys the scene, and set again once the new battle is open,
        // so the chosen speed lasts from battle to battle. Without Globals, it is Normal.
        var speed = Globals.Get()?.settings.GetGameSpeed() ?? BattleSpeed.Normal;
        Leave();
        var (battle, deployment) = Battles.CreateToPlay(number, Player.Progression.UnitProgression, Player.GetLineup(number));
        _battle = BattleScene.Open(battle, null, null, autoPlay: false, reason => OnFinished(number, reason), deployment, Battles.GetLightningVictory(number));
        Globals.Get().settings.SetGameSpeed(speed);
    }

    /// <summary>Also what is switched off: it would hold on to the whole battle.</summary>
    internal static void Leave()
    {
        // ToArray completes the list of roots before the first of them is destroyed.
        foreach (var root in SceneObject.FindAll<Transform>(inactive: true).Where(t => t.Parent == null).Select(t => t.SceneObject).ToArray()) EngineObject.DestroyNow(root);
        Clock.Scale = 1;
    }

    /// <summary>
    /// The order counts: unit results are taken before Player.EndBattle, XpAfter is read once it
    /// has returned.
    /// </summary>
    bool OnFinished(int number, BattleEndReason reason)
    {
        var (battle, won) = (_battle!, reason == BattleEndReason.PlayerWon);
        var results = BattleResults.GetUnitResults(battle, Player.Progression.UnitProgression, reason);
        var stars = won ? BattleResults.GetStars(results.Heroes) : 0;
        var lightning = Battles.GetLightningVictory(number);
        var statistics = BattleResults.GetStatistics(battle);
        var isQuick = won && lightning.TurnsRemaining(0, statistics.GetTurnsStartedByPlayer()) > 0;
        var loot = Player.EndBattle(
            number, stars, isQuick, GameModeSourceTool.GetXpGained(results.Heroes), statistics, hasGivenUp: reason == BattleEndReason.Surrender);
        foreach (var result in results.Heroes) result.XpAfter = result.UnitModel.GetXp();
        Queue<string> joined = new(loot.Rewards.Where(reward => reward.Reward?.Type == RewardType.Hero).Select(reward => reward.Reward!.Id!));
        foreach (var hero in joined) Art.UnitArt.KnowToo(BattleConfigBuilder.GetUnitConfiguration(Player.Progression.UnitProgression.GetUnit(hero)));
        BattleResults.Open(results, stars, isQuick ? lightning.TurnsNeeded(0) : null, loot, won ? GoOn : Choose, () => Fight(number));
        return true;

        // Shows one hero at a time and is its own callback: with two in the queue it runs three
        // times, and the third starts the battle.
        void GoOn()
        {
            if (joined.TryDequeue(out var hero)) NewHero.Show(hero, GoOn);
            else Fight(Player.NextBattle);
        }

        // Battle 1 has none before it, so null is passed instead of a way back.
        void Choose() => AfterDefeat.Show(number, () => Fight(number), number > 1 ? (number - 1, () => Fight(number - 1)) : null, () =>
        {
            Leave();
            ShowTitle();
        });
    }

    static void Ask(string answer, Action then)
    {
        var canvas = Layer("Question", 950);
        var button = At(Shape.New<Button>(answer, "button.primary", canvas), Align.LowerCenter, 0, 120, 480, 120);
        button.Text(answer).GetInChildren<TextLabel>()[0].MaxSize = 62;
        button.Clicked.Add(() =>
        {
            EngineObject.Destroy(canvas);
            then();
        });
    }
}
