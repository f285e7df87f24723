using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>What covers the way from one page of the game to the next, each time with somebody else or another place.</summary>
internal sealed class LoadingPage : GalleryPage
{
    private static readonly (string Id, string Faction)[] _units = [("sarmaAlmoric", "Sarmanites"), ("belvoraPellion", "BelvoraOrdovar"), ("skorrWarden", "Skorrani"), ("vethruCorruskar", "Vethrune")];
    private static readonly Module[] _ways = [Module.Battle, Module.Meta];

    private LoadingPicture? _picture;

    public override string Name => "loading";
    public override int Order => 64;

    public override void Open(GallerySheet sheet)
    {
        (sheet.Count, sheet.Bare) = (_units.Length, true);
        sheet.Controls = [new DebugButton("Again", sheet.Again)];
        Art.UnitArt.Know([.. _units.Select(unit => new UnitConfiguration { Id = unit.Id, Faction = unit.Faction })]);
        var screen = LoadingScreen.Create();
        screen.SceneObject.KeepAcrossScenes = false;
        screen.SceneObject.Add<Opener>().Open = () =>
        {
            _picture?.Dispose();
            _picture = new();
            _picture.Prepare(Answers.Create<IUnitProgression>((question, _) => question != nameof(IUnitProgression.GetUnlockedUnits) ? null
                : (List<IUnitModel>)[Answers.Create<IUnitModel>((asked, _) => asked == "get_" + nameof(IUnitModel.Id) ? _units[sheet.Index].Id : null)]));
            _picture.Turn();
            screen.Init(_ways[sheet.Index % _ways.Length], _picture);
            if (sheet.Index % _ways.Length > 0) screen.ShowConnectHint();
        };
    }

    /// <summary>Nothing can be drawn before the first frame.</summary>
    private sealed class Opener : Behaviour
    {
        public Action Open = () => { };

        protected override void OnFrame()
        {
            Open();
            Enabled = false;
        }
    }
}
