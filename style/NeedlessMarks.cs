using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Text;

namespace Kaln.Style;

/// <summary>
/// Names each ! of a member that has no warning without them. A ! where nothing can be null hides a later mistake.
/// </summary>
/// <remarks>IDE0370 says the same, but looks at the whole program anew for each file with a !, which takes longer than all other rules and the compiler together.</remarks>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class NeedlessMarks : DiagnosticAnalyzer
{
    private static readonly DiagnosticDescriptor _rule = new("KALN0001", "Needless !", "Nothing can be null here: remove the !", "Style", DiagnosticSeverity.Warning, isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics { get; } = [_rule];

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterCompilationAction(Check);
    }

    private static void Check(CompilationAnalysisContext context)
    {
        var files = context.Compilation.SyntaxTrees.ToArray();
        var marks = new SyntaxToken[files.Length][];
        var bare = new SyntaxTree[files.Length];
        ParallelOptions options = new() { CancellationToken = context.CancellationToken };
        Parallel.For(0, files.Length, options, i =>
        {
            marks[i] = [.. files[i].GetRoot().DescendantNodes().Where(node => node.IsKind(SyntaxKind.SuppressNullableWarningExpression)).Select(node => ((PostfixUnaryExpressionSyntax)node).OperatorToken)];
            // With a blank in its place everything else stays where it was.
            bare[i] = marks[i].Length == 0 ? files[i] : files[i].WithChangedText(files[i].GetText().WithChanges(marks[i].Select(mark => new TextChange(mark.Span, " "))));
        });
        var program = context.Compilation.RemoveAllSyntaxTrees().AddSyntaxTrees(bare);
        Parallel.For(0, files.Length, options, i =>
        {
            if (marks[i].Length == 0) return;
            var warned = program.GetSemanticModel(bare[i]).GetDiagnostics().Where(it => it.Severity >= DiagnosticSeverity.Warning).Select(it => MemberAt(bare[i], it.Location.SourceSpan.Start)).ToHashSet();
            foreach (var mark in marks[i])
                if (!warned.Contains(MemberAt(files[i], mark.SpanStart))) context.ReportDiagnostic(Diagnostic.Create(_rule, mark.GetLocation()));
        });
    }

    /// <returns>Where it begins.</returns>
    private static int? MemberAt(SyntaxTree file, int place) => file.GetRoot().FindToken(place).Parent?.FirstAncestorOrSelf<MemberDeclarationSyntax>()?.SpanStart;
}
