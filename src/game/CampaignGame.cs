using Engine;
using Engine.Views;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace Kaln;

/// <summary>From the title into the battles of the first campaign, one after the other. What is won stays won.</summary>
sealed class CampaignGame
{
    const string Reached = "campaign.battle";
    const int HeroLevel = 1;

    ContentBattleSource? _battles;

    ContentBattleSource Battles => _battles ??= new(HeroLevel);

    int Number
    {
        get => Math.Clamp(Preferences.GetInt(Reached, 1), 1, Battles.Count);
        set => Preferences.Set(Reached, $"{value}");
    }

    public void ShowTitle()
    {
        Art.TitleArt.Build();
        Ask(null, "PLAY", Fight);
    }

    void Fight()
    {
        foreach (var root in SceneObject.FindAll<Transform>().Where(t => t.Parent == null).Select(t => t.SceneObject).ToArray()) EngineObject.DestroyNow(root);
        BattleScene.Open(Battles.Create(Number, new MersenneTwister(Environment.TickCount), PlayerType.Human), null, null, autoPlay: false, OnFinished);
    }

    bool OnFinished(BattleEndReason reason)
    {
        var won = reason == BattleEndReason.PlayerWon;
        if (won) Number++;
        Ask(won ? "VICTORY" : "DEFEAT", won ? "NEXT BATTLE" : "TRY AGAIN", Fight);
        return true;
    }

    /// <summary>One button, and above it what has happened.</summary>
    static void Ask(string? news, string answer, Action then)
    {
        var canvas = new SceneObject("Question", typeof(Canvas), typeof(CanvasScaler), typeof(Raycaster));
        canvas.Get<CanvasScaler>()!.Expand = true;
        canvas.Get<Canvas>()!.SortingOrder = 950;
        if (news != null)
        {
            var card = Panel("panel", canvas, Align.MiddleCenter, 0, 60, 820, 380);
            Text(news, "title.center", card, Align.MiddleCenter, 0, 60, 760, 130, Align.MiddleCenter);
        }
        var button = At(Shape.New<Button>(answer, "button.primary", canvas), news == null ? Align.LowerCenter : Align.MiddleCenter, 0, news == null ? 120 : -40, 480, 120);
        button.Text(answer);
        button.Clicked.Add(() =>
        {
            EngineObject.Destroy(canvas);
            then();
        });
    }
}
