/*
 * Shows the loading screen in a gallery, with the unit and the way picked by the index of the
 * sheet. Open makes the screen and the controls, but leaves the drawing to an Opener, which runs
 * it once in a frame of its own. There a LoadingPicture is prepared for the chosen unit and handed
 * to the screen. The picture and the chosen hero are fields of the page, so they outlast a single
 * call of Open.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows the screens between the pages of the game, each time with another hero or place.</summary>
internal sealed class LoadingPage : GalleryPage
{
    private const string Machine = "nhorvFerrogast";
    private static readonly (string Id, string Faction)[] _units = [("sarmaAlmoric", "Sarmanites"), ("belvoraPellion", "BelvoraOrdovar"), (Machine, "Nhorvane"), ("skorrWarden", "Skorrani"), ("vethruCorruskar", "Vethrune")];
    private static readonly Module[] _ways = [Module.Battle, Module.Meta];

    private LoadingPicture? _picture;
    private int _who;

    public override string Name => "loading";
    public override int Order => 64;

    public override void Open(GallerySheet sheet)
    {
        (sheet.Count, sheet.Bare) = (_units.Length, true);
        Art.UnitArt.Know([.. _units.Select(unit => new UnitConfiguration { Id = unit.Id, Faction = unit.Faction, Traits = unit.Id == Machine ? [UnitTrait.MachineOfWar] : [] })]);
        var (all, who) = (BaseTest.GameConfig.units.lineup, _units[Math.Min(sheet.Index, _units.Length - 1)].Id);
        List<string> ids = [.. all.Keys];
        if (_who > 0)
        {
            // Choice 0 is "As usual", so choice 1 means ids[0]. The way still follows the index of
            // the sheet.
            who = ids[_who - 1];
            Art.UnitArt.Know([new() { Id = who, Faction = all[who].FactionId, Traits = [.. all[who].traits ?? []] }]);
        }
        var screen = LoadingScreen.Create();
        screen.SceneObject.KeepAcrossScenes = false;
        sheet.Controls = [new DebugChoice("Who", ["As usual", .. ids], () => _who, to =>
        {
            _who = to;
            sheet.Again();
        }), new DebugButton("Again", sheet.Again), new DebugButton("The whole way", () => screen.Run(GoOn())) { Note = "Step by step, and gone at its end." }];
        screen.SceneObject.Add<Opener>().Open = () =>
        {
            // The page holds one picture at a time, so the last one is released before another
            // takes its place.
            _picture?.Dispose();
            _picture = new();
            _picture.Prepare(Answers.Create<IUnitProgression>((question, _) => question != nameof(IUnitProgression.GetReleasableUnits) ? null
                : (List<IUnitModel>)[Answers.Create<IUnitModel>((asked, _) => asked == "get_" + nameof(IUnitModel.Id) ? who : null)]));
            _picture.Turn();
            // Indexes 0, 2 and 4 get the first way, 1 and 3 the second, which also gets the hint.
            screen.Init(_ways[sheet.Index % _ways.Length], _picture);
            if (sheet.Index % _ways.Length > 0) screen.ShowConnectHint();
        };

        IEnumerator GoOn()
        {
            // The first step aims at 0.1 in 5 seconds but is left after 3; the next one then sets
            // the bar to 0.1, wherever it was.
            foreach (var (from, to, seconds, wait) in _steps)
            {
                screen.SetProgress(from);
                screen.ApproachProgressOverTime(to, seconds);
                yield return wait is { } pause ? new WaitSeconds(pause) : screen.YieldUntilProgressIsReached(to);
            }
            screen.Unload();
        }
    }

    /// <summary>The steps of the loading bar. Some end before the bar gets there, others keep it waiting, and one waits for the bar.</summary>
    private static readonly (float From, float To, float Seconds, float? Wait)[] _steps = [(0.01f, 0.1f, 5, 3), (0.1f, 0.3f, 3, 5), (0.3f, 0.6f, 5, null), (1, 1, 0, 1)];

    /// <summary>Opens the screen in its first frame, as nothing can be drawn earlier.</summary>
    private sealed class Opener : Behaviour
    {
        public Action Open = () => { };

        protected override void OnFrame()
        {
            Open();
            // Without this, each frame would make another picture.
            Enabled = false;
        }
    }
}
