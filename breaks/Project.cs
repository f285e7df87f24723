/*
 * Recreates the compilation of a project from the compiler arguments that msbuild reports, finds
 * changes in its files and writes one assembly that holds them together. Write needs changes whose
 * nodes come from the trees held here, as those from Find do. It lets Rewriter put them in, asks
 * the compiler for faults, drops the changes to blame and tries again until the assembly can be
 * emitted.
 */
using System.Reflection;
using System.Text.Json;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Kaln.Breaks;

/// <summary>A project of the game, compiled as its last build was, but with changes.</summary>
internal sealed class Project
{
    private readonly string _root;
    /// <summary>
    /// Keeps the unchanged code, with what the generators added; Write replaces trees only in its
    /// own copy.
    /// </summary>
    private readonly CSharpCompilation _compilation;

    public string Name => _compilation.AssemblyName!;

    /// <param name="file">It has been built.</param>
    public Project(string root, string file)
    {
        _root = root;
        var folder = Path.GetDirectoryName(file)!;
        var arguments = CSharpCommandLineParser.Default.Parse(ReadArguments(file), folder, null);
        // The specific options go too, as they could raise a warning to an error, which Faults
        // would count.
        var options = arguments.CompilationOptions.WithGeneralDiagnosticOption(ReportDiagnostic.Suppress).WithSpecificDiagnosticOptions([]);
        var trees = arguments.SourceFiles.AsParallel().AsOrdered().Select(it => CSharpSyntaxTree.ParseText(File.ReadAllText(it.Path), arguments.ParseOptions, it.Path));
        // Switch has to be referenced, because the code that Rewriter puts in calls it.
        var references = arguments.MetadataReferences.Select(it => it.Reference).Append(typeof(Switch).Assembly.Location).Select(it => MetadataReference.CreateFromFile(it));
        var compilation = CSharpCompilation.Create(arguments.CompilationName ?? Path.GetFileNameWithoutExtension(arguments.OutputFileName), trees, references, options);
        var generators = arguments.AnalyzerReferences.SelectMany(it => new AnalyzerFileReference(Path.GetFullPath(it.FilePath, folder), new Loader()).GetGenerators(LanguageNames.CSharp));
        // The generators run once, on the unchanged code; Write does not run them again.
        CSharpGeneratorDriver.Create(generators, parseOptions: arguments.ParseOptions).RunGeneratorsAndUpdateCompilation(compilation, out var whole, out _);
        _compilation = (CSharpCompilation)whole;
    }

    private static string[] ReadArguments(string file)
    {
        // As editors ask for them: nothing is compiled, and nothing counts as up to date.
        string[] words = ["msbuild", file, "-t:Compile", "-p:DesignTimeBuild=true", "-p:SkipCompilerExecution=true", "-p:ProvideCommandLineArgs=true", "-p:BuildProjectReferences=false", "-p:NonExistentFile=none", "-getItem:CscCommandLineArgs"];
        using var answer = JsonDocument.Parse(Shell.Read("dotnet", words));
        return [.. answer.RootElement.GetProperty("Items").GetProperty("CscCommandLineArgs").EnumerateArray().Select(it => it.GetProperty("Identity").GetString()!)];
    }

    /// <param name="mistakes">Those to be found, in place of all that could be made.</param>
    public List<Change> Find(Chosen chosen, Mistakes? mistakes, int workers)
    {
        var trees = _compilation.SyntaxTrees.Select(it => (Tree: it, File: Path.GetRelativePath(_root, it.FilePath))).Where(it => chosen.Has(it.File) && !it.File.Contains("/obj/"));
        // The order of the files stays the same, whatever the number of workers.
        return [.. trees.AsParallel().AsOrdered().WithDegreeOfParallelism(workers).SelectMany(it => mistakes?.Find(it.Tree, it.File) ?? new Finder(_compilation.GetSemanticModel(it.Tree), it.File, line => chosen.Has(it.File, line)).Find())];
    }

    /// <summary>Writes the program with all changes that can be compiled.</summary>
    /// <returns>These.</returns>
    public List<Change> Write(List<Change> changes, string file, int workers)
    {
        var compilation = _compilation;
        // Leads from a tree of the project to the one that stands in its place now, which
        // ReplaceSyntaxTree has to be given.
        Dictionary<SyntaxTree, SyntaxTree> now = [];
        var open = changes.Select(it => it.Node.SyntaxTree).Distinct().ToList();
        // This ends because each round that fails either removes a change or throws.
        for (var round = 1; ; round++)
        {
            var lookup = changes.ToLookup(it => it.Node);
            foreach (var tree in open)
            {
                // Starts from the unchanged tree each time, since the lookup knows only its nodes.
                // A change that was removed thus vanishes from the code.
                var changed = tree.WithRootAndOptions(new Rewriter(lookup).Visit(tree.GetRoot())!, tree.Options);
                compilation = compilation.ReplaceSyntaxTree(now.GetValueOrDefault(tree, tree), changed);
                now[tree] = changed;
            }
            // Asking the changed files alone is much faster than compiling all for each fault.
            var faults = Faults(open.AsParallel().WithDegreeOfParallelism(workers).SelectMany(it => compilation.GetSemanticModel(now[it]).GetDiagnostics()));
            if (faults.Count == 0)
            {
                // Emit also sees files that are not open, such as one that uses a constant changed
                // elsewhere.
                using var stream = File.Create(file);
                var result = compilation.Emit(stream);
                if (result.Success) return changes;
                faults = Faults(result.Diagnostics);
            }
            var wrong = faults.SelectMany(it => Blame(it, changes, round > 4)).ToHashSet();
            // Has to come before RemoveAll, which takes away the changes that are read here. Files
            // that lose none keep their tree.
            open = [.. changes.Where(it => wrong.Contains(it.Id)).Select(it => it.Node.SyntaxTree).Distinct()];
            if (changes.RemoveAll(it => wrong.Contains(it.Id)) == 0) throw new BreaksException($"{Name} does not compile: {faults[0]}");
        }
    }

    private static List<Diagnostic> Faults(IEnumerable<Diagnostic> all) => [.. all.Where(it => it.Severity == DiagnosticSeverity.Error)];

    /// <summary>The changes that may have caused a fault: the one around it, else all of that member, and named numbers that have to be known to the compiler.</summary>
    private static IEnumerable<int> Blame(Diagnostic fault, List<Change> changes, bool isWhole)
    {
        var node = fault.Location.SourceTree!.GetRoot().FindNode(fault.Location.SourceSpan, getInnermostNodeForTie: true);
        var names = node.DescendantNodesAndSelf().OfType<IdentifierNameSyntax>().Select(it => it.Identifier.Text).ToHashSet();
        // A changed constant is a property, which a case label or an attribute can't use, so the
        // fault shows at the use and not at the change. Only names are compared, so constants of
        // the same name in other types are blamed as well.
        var constants = changes.Where(it => it.Form == Form.Constant && names.Contains(((FieldDeclarationSyntax)it.Node).Declaration.Variables[0].Identifier.Text)).Select(it => it.Id).ToList();
        if (constants.Count > 0) return constants;
        if (!isWhole && node.AncestorsAndSelf().FirstOrDefault(it => it.HasAnnotations(Rewriter.Mark)) is { } changed) return Marks(changed);
        // A fault can lie outside its cause: "it is T t || On(3)" may leave t unassigned further
        // down. From round 5 on, the whole member is blamed even for a fault within a change.
        var member = node.AncestorsAndSelf().OfType<MemberDeclarationSyntax>().First();
        return member.DescendantNodesAndSelf().SelectMany(Marks);
    }

    private static IEnumerable<int> Marks(SyntaxNode it) => it.GetAnnotations(Rewriter.Mark).Select(mark => int.Parse(mark.Data!));

    private sealed class Loader : IAnalyzerAssemblyLoader
    {
        public void AddDependencyLocation(string fullPath) { }

        public Assembly LoadFromPath(string fullPath) => Assembly.LoadFrom(fullPath);
    }
}
