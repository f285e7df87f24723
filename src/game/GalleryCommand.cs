/*
 * Opens the gallery at a page and sheet, or searches menu pages for layout and button faults. Run
 * first turns Page into the name of a known page, and both ways rely on that. With Faults it
 * prints what TellFaults finds and returns; otherwise base.Run takes over, and Open fills the
 * world.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;

namespace Kaln;

public sealed class GalleryCommand : WindowCommand
{
    public override string Name => "gallery";
    public override string Help => "shows everything that the game can show, page by page";
    [Argument("the page to begin with, or the name of a test scene, such as meta_home_screen_test; an unknown one tells which pages there are", "PAGE")] public string Page { get; set; } = Gallery.Pages[0].Name;
    [Option("its sheet, where it has several", "N")] public int Sheet { get; set; } = 1;

    [Option("turns to the next sheet, and after the last one to the next page, every N frames; with --capture and --every N there is a picture of each", "N", Min = 2)] public int? Turn { get; set; }

    [Option("opens each sheet of the page, or of all pages of menus, in windows of several shapes, and prints which texts and buttons leave the window or lie on each other, and what goes wrong when each button is pressed; needs no display")] public bool Faults { get; set; }

    [Option("with --faults: makes each word N percent longer, as other languages may be, and presses nothing", "N", Max = 200)] public int Longer { get; set; }

    public override int Run()
    {
        // A test scene stands for a page and a sheet, so it also replaces a given --sheet. This
        // comes before the search for pages, which then finds the scene's page.
        if (TestScenes.Find(Page) is { } scene) (Page, Sheet) = scene;
        // Takes over the page's own spelling, because TellFaults compares names with regard to
        // case.
        if (Gallery.Pages.FirstOrDefault(p => p.Name.Equals(Page, StringComparison.OrdinalIgnoreCase)) is { } known) Page = known.Name;
        else if (AbilityRow.Find(AbilityRow.ReadAll(Path.Combine(Folders.Content, "testing", "abilities"), _ => null, _ => { }), Page) != null) throw new CommandException($"'{Page}' is shown by ./play ability {Page}");
        else throw new CommandException($"the gallery has no page '{Page}'; its pages are {string.Join(", ", Gallery.Pages.Select(p => p.Name))}");
        return Faults ? TellFaults() : base.Run();
    }

    private int TellFaults()
    {
        CheckLanguage();
        // The first page, which is also the default, stands for all pages of menus, even if it was
        // asked for by name.
        var pages = Gallery.Pages.OfType<MenuPage>().Where(p => Page == Gallery.Pages[0].Name || p.Name == Page).ToList();
        if (pages.Count == 0) throw new CommandException($"--faults looks at pages of menus, and {Page} is none");
        var (found, buttons) = (0, new ButtonFaults(Folders.Content, Language ?? ContentTexts.English));
        foreach (var page in pages)
            // Buttons do the same however long their labels are, so they are tried only once.
            foreach (var fault in ScreenFaults.Find(page, Folders.Content, Language ?? ContentTexts.English, Longer).Concat(Longer > 0 ? [] : buttons.Find(page)))
            {
                Console.WriteLine(fault);
                found++;
            }
        return found == 0 ? 0 : 1;
    }

    protected override void Open(World world)
    {
        // Warnings are shown too: they tell developers of names that the theme does not know, for example.
        HashSet<string> said = [];
        // Attached before the page is shown, so that messages from opening it are heard. Each text
        // is printed once, or a warning repeated in every frame would flood the console.
        world.Logged += (kind, text, stack) =>
        {
            if (kind != LogKind.Log && said.Add(text)) Console.Error.WriteLine($"{kind}: {text}\n{stack}".TrimEnd());
        };
        // The user counts sheets from 1, Show from 0. A different number coming back means that
        // the wanted sheet does not exist: if --sheet 9 gets index 2, shown is 3 and the message
        // says 1 to 3.
        var shown = 1 + Gallery.Show(Page, Sheet - 1, Turn, () =>
        {
            KeepChoices();
            Title.Show(PathHelper.GetPersistentDataPath());
            QuitOnEscape(world, Title.IsSureToLeave);
        });
        if (shown != Sheet) throw new CommandException($"--sheet goes from 1 to {shown} on the page {Page}");
    }
}
