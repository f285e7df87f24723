using System.Globalization;
using System.Text;
using System.Xml;

namespace KalnClient;

/// <summary>The result of a test.</summary>
/// <param name="Fault">The mistake, whose first line is a summary; null if the test has passed.</param>
/// <param name="Log">The lines that were logged during the test.</param>
public sealed record TestReport(string Name, TimeSpan Duration, string? Fault, string Log);

/// <summary>Writes the results of a run of tests.</summary>
public static class TestReports
{
    public static readonly string Delimeter = new('-', 80);

    public static string ToText(string suite, DateTime began, IReadOnlyList<TestReport> reports) => ToText(began, (suite, reports));

    public static string ToText(DateTime began, params (string Name, IReadOnlyList<TestReport> Reports)[] suites)
    {
        var reports = suites.SelectMany(it => it.Reports).ToList();
        var (took, passed) = (DateTime.Now - began, reports.Count(it => it.Fault == null));
        var result = $"TEST RESULTS: {Text(100.0 * passed / Math.Max(1, reports.Count), "0.000")}% = {passed}/{reports.Count}";
        return string.Join('\n', (string[])
        [
            Delimeter, $"TESTS DURATION: {took:hh\\:mm\\:ss}", $"TESTS DURATION TOTALSECONDS: {Text(took.TotalSeconds, "0.###")}", Delimeter, "ALL UI TESTS FINISHED", Delimeter,
            .. passed == reports.Count && passed > 0 ? (string[])["ALL UI TESTS PASSED", Delimeter] : [], result,
            .. suites.SelectMany(suite => suite.Reports.Select(it => $"\t\t{(it.Fault == null ? "OK    " : "FAILED")} : {suite.Name}.{it.Name} ({Seconds(it.Duration.TotalSeconds)}s){(it.Fault == null ? "" : $" {it.Fault.Split('\n')[0]}")}")
                .Prepend($"\tTest Fixture : {suite.Name}")), Delimeter, result,
            $"TESTS - {(reports.Count == 0 ? "NO TEST HAS RUN" : passed == reports.Count ? "ALL TESTS COMPLETED SUCCESSFULLY" : "TESTS FAILED")} IN {(int)reports.Sum(it => it.Duration.TotalSeconds)}s",
        ]);
    }

    /// <summary>Writes a report in the form that build servers can read.</summary>
    /// <param name="took">The duration of the whole run; null for the sum of the tests.</param>
    public static void Write(string file, string suite, DateTime began, IReadOnlyList<TestReport> reports, TimeSpan? took = null)
    {
        // The file has no byte order mark, as some programs would take that for text.
        using var to = XmlWriter.Create(file, new() { Indent = true, Encoding = new UTF8Encoding(encoderShouldEmitUTF8Identifier: false) });
        to.WriteStartElement("testsuite");
        foreach (var (name, value) in ((string, string)[])
                 [
                     ("name", suite), ("tests", Text(reports.Count)), ("skipped", "0"), ("failures", Text(reports.Count(it => it.Fault != null))), ("errors", "0"),
                     ("timestamp", began.ToString("yyyy-MM-ddTHH:mm:ss", CultureInfo.InvariantCulture)), ("time", Seconds(took?.TotalSeconds ?? reports.Sum(it => it.Duration.TotalSeconds))),
                 ]) to.WriteAttributeString(name, value);
        foreach (var it in reports)
        {
            to.WriteStartElement("testcase");
            to.WriteAttributeString("name", it.Name);
            to.WriteAttributeString("classname", suite);
            to.WriteAttributeString("time", Seconds(it.Duration.TotalSeconds));
            if (it.Fault is { } fault)
            {
                to.WriteStartElement("failure");
                to.WriteAttributeString("message", Readable(fault.Split('\n')[0]));
                to.WriteString(Readable(fault));
                to.WriteEndElement();
            }
            to.WriteElementString("system-out", Readable(it.Log));
            to.WriteEndElement();
        }
        to.WriteEndElement();
    }

    /// <summary>Replaces the characters that are not allowed in such a file.</summary>
    private static string Readable(string text) => string.Concat(text.Select(it => XmlConvert.IsXmlChar(it) ? it : '?'));
    private static string Text(int number) => number.ToString(CultureInfo.InvariantCulture);
    private static string Text(double number, string format) => number.ToString(format, CultureInfo.InvariantCulture);
    internal static string Seconds(double number) => Text(number, "0.000");
}
