using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>What covers the way from one page of the game to the next, each time with somebody else or another place.</summary>
sealed class LoadingPage : GalleryPage
{
    static readonly (string Id, string Faction)[] units = [("sarmaAlmoric", "Sarmanites"), ("belvoraPellion", "BelvoraOrdovar"), ("skorrWarden", "Skorrani"), ("vethruCorruskar", "Vethrune")];
    static readonly Module[] ways = [Module.Battle, Module.Meta];

    LoadingPicture? picture;

    public override string Name => "loading";
    public override int Order => 64;

    public override void Open(GallerySheet sheet)
    {
        (sheet.Count, sheet.Bare) = (units.Length, true);
        sheet.Controls = [new DebugButton("Again", sheet.Again)];
        Art.UnitArt.Know([.. units.Select(unit => new UnitConfiguration { Id = unit.Id, Faction = unit.Faction })]);
        var screen = LoadingScreen.Create();
        screen.SceneObject.KeepAcrossScenes = false;
        screen.SceneObject.Add<Opener>().Open = () =>
        {
            picture?.Dispose();
            picture = new();
            picture.Prepare(Answers.Create<IUnitProgression>((question, _) => question != nameof(IUnitProgression.GetUnlockedUnits) ? null
                : (List<IUnitModel>)[Answers.Create<IUnitModel>((asked, _) => asked == "get_" + nameof(IUnitModel.Id) ? units[sheet.Index].Id : null)]));
            picture.Turn();
            screen.Init(ways[sheet.Index % ways.Length], picture);
        };
    }

    /// <summary>Nothing can be drawn before the first frame.</summary>
    sealed class Opener : Behaviour
    {
        public Action Open = () => { };

        protected override void OnFrame()
        {
            Open();
            Enabled = false;
        }
    }
}
