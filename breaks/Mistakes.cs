/*
 * Turns each hunk of a unified diff into a change to the source as it is now. The constructor
 * splits the patch into parts with their lines before and after. Find seeks the old lines in a
 * file, narrows the difference to the characters that changed, and climbs from there to the
 * nearest piece of syntax that can be swapped as a whole. A part for which this fails gives no
 * change.
 */
using System.Text.RegularExpressions;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Text;

namespace Kaln.Breaks;

/// <summary>Mistakes that somebody has made by hand, as git diff tells them: each part of the patch is one.</summary>
internal sealed partial class Mistakes
{
    /// <param name="Start">The first line, from 0 on. The file may have changed since.</param>
    private sealed record Part(string File, int Start, List<string> Before, List<string> After)
    {
        /// <summary>
        /// Lines found on both sides are dropped, so an edited line reads "x = 1; became x = 2;".
        /// New gives the change this same text, and Without looks for it among the places, so the
        /// two must agree.
        /// </summary>
        public string Text => $"{Tell(Before.Except(After))} became {Tell(After.Except(Before))}";

        private static string Tell(IEnumerable<string> lines) => string.Join(' ', lines.Select(it => it.Trim())) is { Length: > 0 } text ? text : "nothing";
    }

    private readonly List<Part> _parts = [];

    public Mistakes(string patch)
    {
        // Empty from "--- " or "diff " until "+++ " names the next file. While it is set, "+++ "
        // begins an added line and not a name.
        var file = "";
        foreach (var line in File.ReadLines(patch))
            if (line.StartsWith("--- ", StringComparison.Ordinal) || line.StartsWith("diff ", StringComparison.Ordinal)) file = "";
            else if (line.StartsWith("+++ ", StringComparison.Ordinal) && file == "") file = line[4..].StartsWith("b/", StringComparison.Ordinal) ? line[6..] : line[4..];
            else if (Head().Match(line) is { Success: true } head) _parts.Add(new(file, int.Parse(head.Groups[1].Value) - 1, [], []));
            else if (file != "" && _parts.Count > 0 && line is [' ' or '-' or '+', ..])
            {
                // A line of context goes to both sides, so Before is an unbroken run of the old
                // file.
                if (line[0] != '+') _parts[^1].Before.Add(line[1..]);
                if (line[0] != '-') _parts[^1].After.Add(line[1..]);
            }
        if (_parts.Count == 0) throw new BreaksException($"{patch} changes nothing");
    }

    public IEnumerable<string> Files => _parts.Select(it => it.File).Distinct();

    /// <summary>Those that are not among the changes: they don't compile there, or stand where nothing is done, or their lines are gone.</summary>
    public IEnumerable<string> Without(List<Place> places) => _parts.Where(part => !places.Exists(it => it.File == part.File && it.Text == part.Text)).Select(it => $"{it.File}:{it.Start + 1}  {it.Text}");

    public IEnumerable<Change> Find(SyntaxTree tree, string file) => _parts.Where(it => it.File == file).Select(it => Find(tree, it)).OfType<Change>();

    private static Change? Find(SyntaxTree tree, Part part)
    {
        var text = tree.GetText();
        string[] lines = [.. text.Lines.Select(it => $"{it}")];
        // All places where the old lines stand exactly; the line number from the patch only picks
        // the nearest.
        var starts = Enumerable.Range(0, lines.Length - part.Before.Count + 1).Where(at => part.Before.SequenceEqual(lines.Skip(at).Take(part.Before.Count))).ToList();
        if (part.Before.Count == 0 || starts.Count == 0) return null;
        var start = text.Lines[starts.MinBy(it => Math.Abs(it - part.Start))].Start;
        string before = string.Join('\n', part.Before), after = string.Join('\n', part.After);
        // Only what differs counts, and the space around a statement that is gone does not.
        int same = before.Zip(after).TakeWhile(it => it.First == it.Second).Count(), most = Math.Min(before.Length, after.Length) - same;
        // The limit keeps both ends from overlapping: from "aa" to "a", one character is the same
        // at the start, so none may count at the end. From "x = a + 1;" to "x = a - 1;", 6 and 3
        // are the same, which leaves "+" and "-".
        var sameAtEnd = before.Reverse().Zip(after.Reverse()).Take(most).TakeWhile(it => it.First == it.Second).Count();
        string gone = before[same..^sameAtEnd], wanted = after[same..^sameAtEnd], core = gone.Trim();
        // If nothing but space is gone, the span may be empty and marks where text is put in.
        var old = core == "" ? new TextSpan(start + same, gone.Length) : new TextSpan(start + same + gone.IndexOf(core, StringComparison.Ordinal), core.Length);
        var node = tree.GetRoot().FindNode(old);
        return node.AncestorsAndSelf().Where(it => it.Span.Contains(old)).Select(Become).FirstOrDefault(it => it != null);

        Change? Become(SyntaxNode it)
        {
            string Write(SyntaxNode whole) => text.ToString(TextSpan.FromBounds(whole.SpanStart, old.Start)) + wanted + text.ToString(TextSpan.FromBounds(old.End, whole.Span.End));
            // The braces let the new text be no statement or several. The initializer of a local
            // fits no case, nor does its declaration, so the search climbs to the block around
            // them.
            return it switch
            {
                StatementSyntax statement when IsWhole(statement) => New(it, Form.LeftOut, SyntaxFactory.ParseStatement($"{{{Write(it)}}}", options: tree.Options)),
                ArrowExpressionClauseSyntax arrow when Finder.DoesOnly(arrow) => New(it.Parent!, Form.LeftOut, SyntaxFactory.ParseStatement($"{{{Write(arrow.Expression)};}}", options: tree.Options)),
                ArrowExpressionClauseSyntax { Expression: var value } => New(value, Form.Other, SyntaxFactory.ParseExpression(Write(value), options: tree.Options)),
                EqualsValueClauseSyntax { Value: var value, Parent: PropertyDeclarationSyntax or VariableDeclaratorSyntax { Parent.Parent: FieldDeclarationSyntax } } => New(value, Form.Other, SyntaxFactory.ParseExpression(Write(value), options: tree.Options)),
                _ => null,
            };
        }

        Change New(SyntaxNode it, Form form, SyntaxNode other) => new(it, form, part.Text, other) { File = part.File, Line = text.Lines.GetLineFromPosition(old.Start).LineNumber + 1 };
    }

    /// <summary>Nothing after it needs what it names.</summary>
    private static bool IsWhole(StatementSyntax it) => it is BlockSyntax || it is not (LocalDeclarationStatementSyntax or LocalFunctionStatementSyntax) && !Finder.Parts(it).Any(at => at is SingleVariableDesignationSyntax);

    /// <summary>
    /// From "@@ -12,3 +12,4 @@" it takes 12, which the constructor turns into 11.
    /// </summary>
    [GeneratedRegex(@"^@@ -(\d+)\S* \S+ @@")] private static partial Regex Head();
}
